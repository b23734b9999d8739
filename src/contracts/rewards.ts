/** A player whose battlefield can be looked at. */
export interface Visited {
  id: number;
  name: string;
  /** Best stage. */
  score: number;
  rank: number;
  vip: number;
  /** The player himself. Ids don't tell: on two devices they may be the same. */
  own?: true;
}

export interface RankApi {
  visit(player: Visited): void;
  /** Tells whoever ranks players how far this one has come, and with `showTip` the player what place that is. */
  updateMyInfo(showTip: boolean): void;
}
