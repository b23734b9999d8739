import type { WindowName } from '../../contracts/windows.ts';
import type { PAGE } from '../../data/pages.ts';
import {
  type AdRequest,
  banner,
  clear,
  delay,
  icon,
  insert,
  lateIcon,
  mask,
  maskIcon,
  noBanner,
  noMask,
  picture,
  plainPicture,
  seeThrough,
} from './adRequests.ts';

export interface Place {
  /** Requests when the screen appears, and when it closes. They are made in their order. */
  comes?: readonly AdRequest[];
  goes?: readonly AdRequest[];
  /**
   * Shows the kit's screens with other games before a button takes effect: always, or only if the player dismisses the
   * banner.
   */
  boxes?: { before: string; when: 'always' | 'aside' };
}

/** Where ads can appear: the whole game (once), its pages, other uses of the battle page, and windows. */
export type Screen = 'game' | keyof typeof PAGE | 'editing' | 'trial' | WindowName;

const anew = insert('BASE', { number: 4 });
const leaveCentre = [clear, noBanner, mask, anew];

/** What the advertising kit may show on each screen. */
export const PLACES: Readonly<Partial<Record<Screen, Place>>> = {
  game: { comes: [noBanner, seeThrough, icon, lateIcon, maskIcon(100), anew] },

  ranking: { comes: [noMask, noBanner, icon] },
  research: { comes: [noMask, noBanner, icon] },
  battle: { comes: [noBanner, mask, icon, anew] },
  trials: { comes: [noMask, icon, noBanner] },
  store: { comes: [noMask, icon, noBanner] },

  editing: { comes: [insert()] },
  trial: { comes: [insert()] },

  questNode: picture(),
  setNode: picture(),
  sign: picture(),
  giftPack: picture(),

  starCannon: { comes: [icon] },
  stoneNode: { comes: [icon] },
  equipWindow: { comes: [icon] },
  normalDetails: picture(),

  getBossGift: {
    comes: [banner('JIESUAN'), insert('JIESUAN')],
    goes: [clear],
    boxes: { before: 'getBtn', when: 'aside' },
  },
  getItemNode: { comes: [icon, noMask], goes: [mask, anew] },
  getNewPao: { comes: [icon, noMask], goes: [mask, insert()] },
  getNewPlayerGift: { goes: [clear] },
  visit: { comes: [icon] },

  pvpWindow: { comes: [icon, noBanner] },
  zhandou: { comes: [noBanner, maskIcon()], goes: [noMask] },
  pvpEndGame: {
    comes: [delay, insert('JIESUAN', { heard: true })],
    goes: [clear],
    boxes: { before: 'againBtn', when: 'always' },
  },
  editSkill: { comes: [noBanner] },
  editZS: { comes: [noBanner] },
  editeMap: { comes: [noBanner] },
  giftWindow: picture(),

  activity: { comes: [noMask, banner('BASE'), insert('BASE', { heard: true })], goes: leaveCentre },
  activityPage: { comes: [icon, insert()] },
  noticeNode: { comes: [delay, insert('BASE', { heard: true, closes: true })], goes: leaveCentre },
  xuyuan: { comes: [icon] },
  pvpZS: { comes: [icon] },
  zhuanpan: plainPicture,

  petWindow: { comes: [icon, noBanner] },
  petRelics: { comes: [icon] },
  petTravel: picture(),

  sltWindow: { comes: [noBanner, icon] },
  sltEnd: picture(),
  tiaozhanWindow: { comes: [icon], goes: [noMask, clear] },
  tiaozhanResult: {
    comes: [banner('JIESUAN'), insert('JIESUAN')],
    goes: [clear],
    boxes: { before: 'okBtn', when: 'always' },
  },
  xuanshang: { comes: [icon, noBanner] },
  bountyAdd: picture(),
  zhanling: { comes: [icon, noBanner] },
  passHaul: picture({ style: 'TWO' }),
  zhanbu: { comes: [icon, noBanner] },
  zhanbuOdds: picture({ refreshes: true }),
};
