/** A player whose battlefield can be looked at. */
export interface Visited {
  id: number;
  name: string;
  /** Best stage. */
  score: number;
  rank: number;
  vip: number;
}

export interface RankApi {
  visit(player: Visited): void;
}
