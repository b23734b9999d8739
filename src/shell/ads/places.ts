import type { WindowName } from '../../contracts/windows.ts';
import type { PAGE } from '../../data/pages.ts';
import {
  type AdRequest,
  clearBanner,
  delayButton,
  hideBanner,
  hideMask,
  onlyInterstitial,
  popupAds,
  showBanner,
  showIcon,
  showIconLater,
  showInterstitial,
  showMask,
  showMaskIcon,
  showTransparentBanner,
} from './adRequests.ts';

export interface ScreenAds {
  /** Requests that are sent in this order when the screen appears, and when it closes. */
  onOpen?: readonly AdRequest[];
  onClose?: readonly AdRequest[];
  /**
   * Shows the kit's boxes, which are screens with other games, before a button takes effect: always, or only if the
   * player dismisses the banner.
   */
  boxes?: { before: string; when: 'always' | 'dismissed' };
}

/** Where ads can appear: the whole game (once), its pages, other uses of the battle page, and windows. */
export type AdScreen = 'game' | keyof typeof PAGE | 'editing' | 'trial' | WindowName;

const battlePageInterstitial = showInterstitial('BASE', { number: 4 });
const closeEventCentre = [clearBanner, hideBanner, showMask, battlePageInterstitial];

/** What the advertising kit may show on each screen. */
export const SCREEN_ADS: Readonly<Partial<Record<AdScreen, ScreenAds>>> = {
  game: {
    onOpen: [hideBanner, showTransparentBanner, showIcon, showIconLater, showMaskIcon(100), battlePageInterstitial],
  },

  ranking: { onOpen: [hideMask, hideBanner, showIcon] },
  research: { onOpen: [hideMask, hideBanner, showIcon] },
  battle: { onOpen: [hideBanner, showMask, showIcon, battlePageInterstitial] },
  trials: { onOpen: [hideMask, showIcon, hideBanner] },
  store: { onOpen: [hideMask, showIcon, hideBanner] },

  editing: { onOpen: [showInterstitial()] },
  trial: { onOpen: [showInterstitial()] },

  questNode: popupAds(),
  setNode: popupAds(),
  sign: popupAds(),
  giftPack: popupAds(),

  starCannon: { onOpen: [showIcon] },
  stoneNode: { onOpen: [showIcon] },
  equipWindow: { onOpen: [showIcon] },
  normalDetails: popupAds(),

  getBossGift: {
    onOpen: [showBanner('JIESUAN'), showInterstitial('JIESUAN')],
    onClose: [clearBanner],
    boxes: { before: 'getBtn', when: 'dismissed' },
  },
  getItemNode: { onOpen: [showIcon, hideMask], onClose: [showMask, battlePageInterstitial] },
  getNewPao: { onOpen: [showIcon, hideMask], onClose: [showMask, showInterstitial()] },
  getNewPlayerGift: { onClose: [clearBanner] },
  visit: { onOpen: [showIcon] },

  pvpWindow: { onOpen: [showIcon, hideBanner] },
  zhandou: { onOpen: [hideBanner, showMaskIcon()], onClose: [hideMask] },
  pvpEndGame: {
    onOpen: [delayButton, showInterstitial('JIESUAN', { expectsResult: true })],
    onClose: [clearBanner],
    boxes: { before: 'againBtn', when: 'always' },
  },
  editSkill: { onOpen: [hideBanner] },
  editZS: { onOpen: [hideBanner] },
  editeMap: { onOpen: [hideBanner] },
  giftWindow: popupAds(),

  activity: {
    onOpen: [hideMask, showBanner('BASE'), showInterstitial('BASE', { expectsResult: true })],
    onClose: closeEventCentre,
  },
  activityPage: { onOpen: [showIcon, showInterstitial()] },
  noticeNode: {
    onOpen: [delayButton, showInterstitial('BASE', { expectsResult: true, closesWithScreen: true })],
    onClose: closeEventCentre,
  },
  xuyuan: { onOpen: [showIcon] },
  pvpZS: { onOpen: [showIcon] },
  zhuanpan: onlyInterstitial,

  petWindow: { onOpen: [showIcon, hideBanner] },
  petRelics: { onOpen: [showIcon] },
  petTravel: popupAds(),

  sltWindow: { onOpen: [hideBanner, showIcon] },
  sltEnd: popupAds(),
  tiaozhanWindow: { onOpen: [showIcon], onClose: [hideMask, clearBanner] },
  tiaozhanResult: {
    onOpen: [showBanner('JIESUAN'), showInterstitial('JIESUAN')],
    onClose: [clearBanner],
    boxes: { before: 'okBtn', when: 'always' },
  },
  xuanshang: { onOpen: [showIcon, hideBanner] },
  bountyAdd: popupAds(),
  zhanling: { onOpen: [showIcon, hideBanner] },
  claimedPassRewards: popupAds({ style: 'TWO' }),
  zhanbu: { onOpen: [showIcon, hideBanner] },
  zhanbuOdds: popupAds({ refreshes: true }),
};
