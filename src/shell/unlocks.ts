import type { WindowKind } from '../contracts/windows.ts';
import { pauseStageList } from '../data/stages.ts';
import { host } from '../host/index.ts';
import { bottom, boxsMap, composeBoxs, Global, game, Main, monsters, PlayerInfo, Stone } from '../singletons.ts';

interface Unlock {
  text: string | (() => string);
  /** What it changes besides the buttons that it shows. */
  effect?(): void;
}

/** By shown stage. */
const UNLOCKS: Readonly<Record<number, Unlock>> = {
  11: { text: '自动打造、自动合成已解锁！' },
  16: {
    text: '地图已升级\n可以放更多的炮哦',
    effect() {
      composeBoxs.shiftBoxsType(undefined, 1, false, true);
      boxsMap.checkIsNextMap();
    },
  },
  21: { text: '强化功能已解锁！' },
  26: { text: '暗影炮已解锁\n合理配置炮台效果更佳哦！' },
  31: {
    text: '彩虹时刻已解锁\n彩虹槽满了就可以开启!',
    effect() {
      PlayerInfo.userData.rainbowExp = Global.rainbowExpMax;
      bottom.drawGauge();
    },
  },
  41: { text: () => (Global.payGame ? '瞧一瞧看一看\n百货商城欢迎您！' : '商店已解锁\n尽情地shopping吧！') },
  46: { text: '俸禄领取已解锁！' },
  51: { text: '任务系统已解锁！' },
  56: { text: '双倍攻击已解锁！' },
  66: { text: '双倍速度\n闯关更爽，更刺激！' },
  71: { text: '加速打造已解锁！' },
  76: { text: '符文系统已解锁！' },
  81: { text: 'UFO已解锁\n抓获UFO可获得奖励！' },
  101: { text: '趣味闯关已解锁！' },
  151: {
    text: '宠物系统已解锁！',
    effect() {
      PlayerInfo.userData.pet.id = 0;
    },
  },
  191: { text: '战令系统已解锁！' },
  231: { text: '幸运屋已解锁！' },
  251: { text: '对战模式已解锁！' },
};

const NEW_MAP: Unlock = { text: '地图又升级了\n编辑地图可改变路线' };

/** The first game's gift is offered here until it is taken. */
const NEWCOMER_GIFTS = [8, 9, 13, 17];
const SORT = 6;
const SIGN_IN = 36;
/** Here, and at all that open something from 100 on, the host may ask for a place on the player's desktop. */
const DESKTOP = [17, SIGN_IN, 56, 81];

/** A stage has opened something. */
export const unlock: WindowKind<[stage: number]> = {
  waits: true,
  make(stage) {
    const { text, effect } = UNLOCKS[stage] ?? NEW_MAP;
    game.setLock(stage);
    effect?.();
    Main.showFlowTip(typeof text === 'string' ? text : text(), 0xffe682, -100, 200, 2);
    if (!Main.isHavePop('unlock')) monsters.letGo('unlock');
    return undefined;
  },
};

/** A new best stage has been reached: what belongs to it is on its way. */
export function checkUnlock(): void {
  const { userData } = PlayerInfo;
  const stage = userData.bestStage + 1;
  Stone?.checkUnlock();
  if (NEWCOMER_GIFTS.includes(stage) && !userData.newPlayerGiftGeted && !monsters.pauseStage) {
    userData.newPlayerGiftTipTimes++;
    Main.open('getNewPlayerGift');
  }
  const opens = Global.unlockStageList.includes(stage);
  if (stage === SORT || stage === SIGN_IN) game.setLock(stage);
  else if (opens) {
    if (pauseStageList.includes(stage)) monsters.hold('unlock');
    Main.open('unlock', stage);
  }
  if (stage === SIGN_IN) Main.open('sign');
  if (DESKTOP.includes(stage) || (opens && stage >= 100)) host.askForDesktop();
}
