/** Rooms whose screens come later offer here what the present ones already ask of them. */

export interface StoreApi {
  /** A purchase is being placed. */
  key?: boolean;
  init(): void;
}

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

export interface ServerEventApi {
  /** Queued frames of a match are being applied at once. */
  fastTime: boolean;
}
