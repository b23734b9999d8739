/** A player whose battlefield can be visited. */
export interface VisitedPlayer {
  id: number;
  name: string;
  /** Best stage. */
  score: number;
  rank: number;
  vip: number;
  /** This is the player themselves. Ids can't tell, because players on two devices may have the same id. */
  own?: true;
}

export interface RankApi {
  visit(player: VisitedPlayer): void;
  /** Reports the player's progress to the ranking. With `showTip`, a message then tells the player their place. */
  updateMyInfo(showTip: boolean): void;
}
