import type { WindowName } from '../../contracts/windows.ts';
import type { PAGE } from '../../data/pages.ts';
import {
  type AdRequest,
  banner,
  clear,
  delay,
  icon,
  interstitial,
  lateIcon,
  mask,
  maskIcon,
  noBanner,
  noMask,
  onlyInterstitial,
  popupAds,
  transparentBanner,
} from './adRequests.ts';

export interface ScreenAds {
  /** Requests when the screen appears, and when it closes. They are made in their order. */
  onOpen?: readonly AdRequest[];
  onClose?: readonly AdRequest[];
  /**
   * Shows the kit's screens with other games before a button takes effect: always, or only if the player dismisses the
   * banner.
   */
  boxes?: { before: string; when: 'always' | 'aside' };
}

/** Where ads can appear: the whole game (once), its pages, other uses of the battle page, and windows. */
export type Screen = 'game' | keyof typeof PAGE | 'editing' | 'trial' | WindowName;

const anew = interstitial('BASE', { number: 4 });
const leaveCentre = [clear, noBanner, mask, anew];

/** What the advertising kit may show on each screen. */
export const SCREEN_ADS: Readonly<Partial<Record<Screen, ScreenAds>>> = {
  game: { onOpen: [noBanner, transparentBanner, icon, lateIcon, maskIcon(100), anew] },

  ranking: { onOpen: [noMask, noBanner, icon] },
  research: { onOpen: [noMask, noBanner, icon] },
  battle: { onOpen: [noBanner, mask, icon, anew] },
  trials: { onOpen: [noMask, icon, noBanner] },
  store: { onOpen: [noMask, icon, noBanner] },

  editing: { onOpen: [interstitial()] },
  trial: { onOpen: [interstitial()] },

  questNode: popupAds(),
  setNode: popupAds(),
  sign: popupAds(),
  giftPack: popupAds(),

  starCannon: { onOpen: [icon] },
  stoneNode: { onOpen: [icon] },
  equipWindow: { onOpen: [icon] },
  normalDetails: popupAds(),

  getBossGift: {
    onOpen: [banner('JIESUAN'), interstitial('JIESUAN')],
    onClose: [clear],
    boxes: { before: 'getBtn', when: 'aside' },
  },
  getItemNode: { onOpen: [icon, noMask], onClose: [mask, anew] },
  getNewPao: { onOpen: [icon, noMask], onClose: [mask, interstitial()] },
  getNewPlayerGift: { onClose: [clear] },
  visit: { onOpen: [icon] },

  pvpWindow: { onOpen: [icon, noBanner] },
  zhandou: { onOpen: [noBanner, maskIcon()], onClose: [noMask] },
  pvpEndGame: {
    onOpen: [delay, interstitial('JIESUAN', { heard: true })],
    onClose: [clear],
    boxes: { before: 'againBtn', when: 'always' },
  },
  editSkill: { onOpen: [noBanner] },
  editZS: { onOpen: [noBanner] },
  editeMap: { onOpen: [noBanner] },
  giftWindow: popupAds(),

  activity: { onOpen: [noMask, banner('BASE'), interstitial('BASE', { heard: true })], onClose: leaveCentre },
  activityPage: { onOpen: [icon, interstitial()] },
  noticeNode: { onOpen: [delay, interstitial('BASE', { heard: true, closes: true })], onClose: leaveCentre },
  xuyuan: { onOpen: [icon] },
  pvpZS: { onOpen: [icon] },
  zhuanpan: onlyInterstitial,

  petWindow: { onOpen: [icon, noBanner] },
  petRelics: { onOpen: [icon] },
  petTravel: popupAds(),

  sltWindow: { onOpen: [noBanner, icon] },
  sltEnd: popupAds(),
  tiaozhanWindow: { onOpen: [icon], onClose: [noMask, clear] },
  tiaozhanResult: {
    onOpen: [banner('JIESUAN'), interstitial('JIESUAN')],
    onClose: [clear],
    boxes: { before: 'okBtn', when: 'always' },
  },
  xuanshang: { onOpen: [icon, noBanner] },
  bountyAdd: popupAds(),
  zhanling: { onOpen: [icon, noBanner] },
  passHaul: popupAds({ style: 'TWO' }),
  zhanbu: { onOpen: [icon, noBanner] },
  zhanbuOdds: popupAds({ refreshes: true }),
};
