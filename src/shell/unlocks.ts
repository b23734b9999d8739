import type { MenuEntry } from '../battlePage/game/leftMenu.ts';
import type { Lesson } from '../contracts/guide.ts';
import type { GiftPack } from '../contracts/store.ts';
import type { WindowKind } from '../contracts/windows.ts';
import { shownBestStage } from '../core/features.ts';
import { offerPack } from '../core/giftPacks.ts';
import { FEATURES, type FeatureName, featureAnnouncedAt } from '../data/features.ts';
import { pauseStageList, unlockStageList } from '../data/stages.ts';
import type { Node, Point } from '../engine/node.ts';
import { channel } from '../host/channel.ts';
import { host } from '../host/index.ts';
import {
  bottom,
  boxsMap,
  composeBoxs,
  Global,
  Guide,
  game,
  Main,
  monsters,
  PlayerInfo,
  Rank,
  Stone,
} from '../singletons.ts';
import { flyToButton } from '../ui/flyToButton.ts';
import { unlockLayout } from './unlock/unlockLayout.ts';

interface Unlock {
  text: string | (() => string);
  title?: string;
  /** What changes in the game besides the visibility of buttons. */
  effect?(): void;
  /** Returns the button or the position where the player finds the feature. */
  target(): Node | Point;
  /** Leads the player to the feature, possibly followed by a tutorial. */
  guide?(target: Node): void;
}

const onPage = (button: string) => () => game.node.find(button)!;
const onBar = (button: string) => () => bottom.node.find(button)!;
const inMenu = (entry: MenuEntry) => () => {
  game.leftWindowOut('noMusic');
  return game.node.find('leftMenu')!.find(entry)!;
};

const pointAt = (target: Node) => Guide?.point(target);
const teach = (lesson: Lesson) => (target: Node) => Guide?.point(target, lesson);
/** Starts the offer of a gift pack, and leads the player to the feature and its help button. */
const offer = (pack: GiftPack) => (target: Node) => {
  offerPack(pack);
  Guide?.point(target, 'featureHelp');
};

/** Popups for new features. A feature without an entry opens without a popup. */
const UNLOCKS: Readonly<Partial<Record<FeatureName, Unlock>>> = {
  automatic: { text: '自动打造、自动合成已解锁！', target: onPage('autoComposeBtn'), guide: pointAt },
  editing: {
    text: '地图已升级\n可以放更多的炮哦',
    effect() {
      composeBoxs.shiftBoxsType(1, true);
      boxsMap.checkIsNextMap();
    },
    target: onPage('formationBtn'),
    guide: teach('formation'),
  },
  strengthening: { text: '强化功能已解锁！', target: onBar('research'), guide: teach('research') },
  shadow: { text: '暗影炮已解锁\n合理配置炮台效果更佳哦！', target: onPage('tab1'), guide: pointAt },
  rainbow: {
    text: '彩虹时刻已解锁\n彩虹槽满了就可以开启!',
    effect: () => bottom.drawGauge(),
    target: onBar('rainbowTimeBg'),
    guide: () => Guide?.teach('rainbow'),
  },
  store: {
    text: () => (Global.payGame ? '瞧一瞧看一看\n百货商城欢迎您！' : '商店已解锁\n尽情地逛吧！'),
    target: onBar('store'),
    guide: pointAt,
  },
  salary: { text: '俸禄领取已解锁！', target: onBar('rank'), guide: teach('rank') },
  quests: { text: '任务系统已解锁！', target: onPage('questBtn'), guide: pointAt },
  doubleDamage: { text: '双倍伤害已解锁！', target: onPage('doubleDamageBtn'), guide: teach('doubleDamage') },
  doubleSpeed: {
    text: '双倍速度\n闯关更爽，更刺激！',
    title: '强烈推荐',
    target: onPage('doubleSpeedBtn'),
    guide: (target) => Guide?.point(target, Global.payGame ? undefined : 'doubleSpeed'),
  },
  fastBuild: { text: '加速打造已解锁！', target: onPage('fastAddBtn'), guide: pointAt },
  runes: { text: '符文系统已解锁！', target: onBar('trials'), guide: teach('runes') },
  // The UFO has no button, so its picture flies off the top of the screen.
  ufo: { text: 'UFO已解锁\n抓获UFO可获得奖励！', target: () => ({ x: 0, y: Main.node.height }) },
  challenge: { text: '趣味闯关已解锁！', target: inMenu('tiaozhan'), guide: pointAt },
  pet: {
    text: '宠物系统已解锁！',
    effect() {
      const { pet } = PlayerInfo.userData;
      if (pet.id < 0) pet.id = 0;
    },
    target: inMenu('pet'),
    guide: offer('petPack'),
  },
  battlePass: { text: '战令系统已解锁！', target: inMenu('zhanling'), guide: offer('passPack') },
  luckyHouse: { text: '幸运屋已解锁！', target: inMenu('zhanbu'), guide: offer('ticketPack') },
  matches: { text: '对战模式已解锁！', target: onBar('trials'), guide: teach('trials') },
};

const NEW_MAP: Unlock = { text: '地图又升级了\n编辑地图可改变路线', target: onPage('formationBtn') };

function unlockAt(stage: number): Unlock {
  const feature = featureAnnouncedAt(stage);
  return (feature && UNLOCKS[feature]) ?? NEW_MAP;
}

/** Stages at which the newcomer gift is offered, until the player has taken it. */
const NEWCOMER_GIFT_STAGES = [8, 9, 13, 17];
/** Stages at which the host may offer a desktop shortcut. It also does so for every unlock from stage 100 on. */
const SHORTCUT_STAGES = [17, FEATURES.signIn.from, FEATURES.doubleDamage.from, FEATURES.ufo.from];

/** Stages at which some channels tell the player their place in the ranking, unless the stage unlocks something. */
const RANKING_TIP = { from: 50, every: 25 };

/** Stores that the player has seen what was unlocked last. */
function clearUnlocked(): void {
  delete PlayerInfo.userData.unlocked;
  PlayerInfo.saveUserData('userData');
}

/** Popup for what a stage has unlocked. Its picture then flies to the place where the player finds it. */
export const unlock: WindowKind<[stage: number]> = {
  battlePageOnly: true,
  bundles: ['shared'],
  make(stage) {
    const { text, title, effect, target, guide } = unlockAt(stage);
    game.leftWindowIn('noMusic');
    game.setLock();
    effect?.();
    const { node, parts } = unlockLayout(stage, title);
    parts.text.text = typeof text === 'string' ? text : text();
    parts.close.tapped = () => node.closeAfter((done) => flyToButton(parts.picture, target(), done));
    node.onClosed(() => {
      if (Main.isHavePop('unlock')) return;
      monsters.endDelay('unlock');
      if (!guide) {
        clearUnlocked();
        return;
      }
      // If the player leaves before following the hint, the popup appears again at the next start.
      guide(target() as Node);
      Guide?.onLearnt(clearUnlocked);
    });
    return node;
  },
};

/** Queues the popup for what a stage has unlocked. The waves may pause until the player has closed it. */
function announceUnlock(stage: number): void {
  const { userData } = PlayerInfo;
  if (pauseStageList.includes(stage) || userData.bossGift) monsters.delayWave('unlock');
  userData.unlocked = stage;
  Main.open('unlock', stage);
}

/** Unlocks what a new best stage brings, and queues the popups for it. */
export function checkUnlock(): void {
  const { userData } = PlayerInfo;
  const stage = shownBestStage();
  const feature = featureAnnouncedAt(stage);
  const unlocksSomething = unlockStageList.includes(stage);
  const hasPopup = unlocksSomething && (feature === undefined || UNLOCKS[feature] !== undefined);
  Stone?.checkUnlock();
  if (NEWCOMER_GIFT_STAGES.includes(stage) && !userData.newPlayerGiftGeted) {
    userData.newPlayerGiftTipTimes++;
    Main.open('getNewPlayerGift');
  }
  // Fill the gauge now instead of in the popup: the player may leave before that opens.
  if (feature === 'rainbow') userData.rainbowExp = Global.rainbowExpMax;
  if (hasPopup) announceUnlock(stage);
  // Without a popup, new buttons appear at once.
  else game.setLock();
  const isRankingStage = stage >= RANKING_TIP.from && stage % RANKING_TIP.every === 0;
  if (isRankingStage && !unlocksSomething && channel.announcesPlace) Rank?.updateMyInfo(true);
  if (feature === 'signIn') Main.open('sign');
  if (SHORTCUT_STAGES.includes(stage) || (unlocksSomething && stage >= 100)) host.offerShortcut();
}

/** Opens the popups again that the player hadn't finished when they left. */
export function reopenPopups(): void {
  const { bossGift, unlocked } = PlayerInfo.userData;
  if (bossGift) Main.open('getBossGift');
  if (unlocked) Main.open('unlock', unlocked);
}
