/** Everything that can lie in the bag, by what the code calls it. Saves hold the numbers; data/items.ts has the texts. */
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
  /** Of towers. They are counted by themselves, not in the bag. */
  fragment: 1010,
  bread: 1011,
  fineBread: 1012,
  doubleGold: 1013,
  monthCard: 1014,
  /** Of the deep sea: ninety-nine of them make a god or a demon. */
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

  /** Counted by the kind of the orb that cannons learn from it. */
  book: 4201,
} as const;

/** Sets of pet equipment, by what three worn pieces do. Saves hold the numbers; data/pets.ts has the texts. */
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

/** In the order of the slots that star cannons have for them. */
export const CRYSTALS = [ITEM.soulCrystal, ITEM.focusCrystal, ITEM.powerCrystal, ITEM.luckCrystal] as const;
