/** The pages of the store, from left to right. */
export type StoreTab = 'mystery' | 'market' | 'welfare' | 'skins';

/** Everything that is sold for money. A gift pack is named after the feature that offers it for a limited time. */
export type Goods =
  | 'diamonds'
  | 'passCard'
  | 'monthCard'
  | 'mergePack'
  | 'wishChest'
  | 'points'
  | 'tickets'
  | 'fragments'
  | 'experience'
  | 'stones'
  | GiftPack;

export type GiftPack = 'losePack' | 'petPack' | 'towerPack' | 'reforgePack' | 'passPack' | 'ticketPack' | 'matchPack';

export interface StoreApi {
  /** Opens one of the store's pages, and optionally a section of it. */
  show(tab: StoreTab, part?: 'exps'): void;
  /** Returns whether something in the store is free at the moment. */
  hasRedDot(): boolean;
  /**
   * Orders something for money. Once it is paid, the player receives it exactly once, even if the game is closed in
   * between.
   */
  order(goods: Goods, yuan: number): void;
  /** Returns whether purchases cost real money. The built-in shop only confirms them. */
  takesMoney(): boolean;
}
