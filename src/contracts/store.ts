/** The pages of the store, from left to right. */
export type StoreTab = 'mystery' | 'market' | 'welfare' | 'skins';

/** What is sold for money. A pack is named after the feature that offers it for a while. */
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
  /** Turns to the store, to one of its pages, and there perhaps to one part. */
  show(tab: StoreTab, part?: 'exps'): void;
  /** Something there costs nothing at the moment. */
  calls(): boolean;
  /** Orders something for money. What has been paid for reaches the player once, whatever happens in between. */
  order(goods: Goods, yuan: number): void;
  /** What is sold for money really costs some; the built-in shop only confirms. */
  takesMoney(): boolean;
}
