/** Ids of all items. Saves contain these numbers. The texts are in data/items.ts. */
export const ITEM = {
  renameCard: 1001,
  hammer: 1002,
  silverDew: 1003,
  fineSilverDew: 1004,
  goldDew: 1005,
  fineGoldDew: 1006,
  runeTicket: 1007,
  cannonTicket: 1008,
  goldenPill: 1009,
  /** Fragment of a tower. Its count is stored outside the bag. */
  fragment: 1010,
  bread: 1011,
  fineBread: 1012,
  doubleGold: 1013,
  monthCard: 1014,
  /** Heart of the deep sea. Ninety-nine of them can be exchanged for a god or a demon. */
  heart: 1015,
  passCoin: 1016,
  passCard: 1017,
  washPill: 1018,
  godToken: 1019,
  demonToken: 1020,
  luckyTicket: 1021,
  superMonthCard: 1022,
  points: 1023,
  starCard: 1024,
  matchFragment: 1025,
  matchLessons: 1026,
  wheelTicket: 1027,
  scroll: 1028,
  matchExperience: 1029,
  festivalGift: 1030,
  relicTicket: 1031,
  relicCrystal: 1032,
  gemShard: 1033,
  key: 1034,
  scrollPiece: 1035,
  wishStone: 1036,
  juniorLetter: 1037,
  seniorLetter: 1038,
  invitation: 1039,
  randomBook: 1040,
  exclusiveStone: 1041,

  goldChest: 2001,
  silverPassChest: 2002,
  goldPassChest: 2003,
  mergePack: 2004,

  collar: 4001,
  helmet: 4002,
  bracelet: 4003,

  soulCrystal: 4101,
  focusCrystal: 4102,
  powerCrystal: 4103,
  luckCrystal: 4104,

  /** Ancient book. Each grade teaches cannons a different orb. */
  book: 4201,
} as const;

/** Sets of pet equipment, named after their bonus. Saves contain these numbers. The texts are in data/pets.ts. */
export const SET = {
  claw: 1,
  poison: 2,
  slow: 3,
  gold: 4,
  spread: 5,
  burst: 6,
  miner: 7,
  swoop: 8,
  light: 9,
} as const;

/** Equipment crystals, in the order of a star cannon's slots. */
export const CRYSTALS = [ITEM.soulCrystal, ITEM.focusCrystal, ITEM.powerCrystal, ITEM.luckCrystal] as const;
