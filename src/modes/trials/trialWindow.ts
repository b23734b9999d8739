import { itemCount } from '../../core/bag.ts';
import { starDetail } from '../../core/cannonKinds.ts';
import type { Gain } from '../../core/gains.ts';
import { NumMath } from '../../core/numMath.ts';
import { tip } from '../../core/tip.ts';
import { after } from '../../engine/clock.ts';
import { tween } from '../../engine/tween.ts';
import { Global, game, Main, PlayerInfo } from '../../singletons.ts';
import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import { lookOf } from '../../ui/gainLook.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { ItemGrid } from '../../ui/itemGrid.ts';
import { onTap } from '../../ui/tap.ts';
import { TextPopup } from '../../ui/textPopup.ts';
import { type VideoOptions, watchVideo } from '../../ui/video.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { outcomePopup } from '../outcomePopup.ts';
import { savedLineUp } from './lineUp.ts';
import { enterTrial, hpText, type TrialResult } from './trialFight.ts';
import { arrangeTrial, STOREY_HEIGHT, type TrialParts, trialLayout } from './trialLayout.ts';
import { helpOf, prizesOf, TRIALS, type TrialName, traitHelp, traitLine, trialStage } from './trials.ts';
import { beginTrials, canTry, costOf, demonHp, fullHp, losses, nextStage } from './tries.ts';
import { showTryPrice } from './tryPrice.ts';

/* Keys */

const KEY_VIDEOS_A_DAY = 3;
const KEY_VIDEO: VideoOptions = {
  unfinished: '看完视频才能获取',
  missing: '视频播放失败，请检查网络或者重试',
  uncounted: true,
};

/** Offers the keys for one try in exchange for a video, a few times a day. */
function offerKeys(): void {
  const { slt } = PlayerInfo.userData;
  const canWatch = () => (slt!.adNum ?? 0) < KEY_VIDEOS_A_DAY;
  if (Global.payGame || !canWatch()) {
    tip(Global.payGame ? '钥匙可通过活动获取' : '今日已不能再领取');
    return;
  }
  const { id, num } = costOf('slt');
  const grantKeys = () => {
    if (!canWatch()) return;
    slt!.adNum = (slt!.adNum ?? 0) + 1;
    tip('观看成功，感谢支持！');
    Main.doGiftItem([{ kind: 'item', id, num }]);
  };
  Main.open('yesOrNo', {
    title: '获取钥匙',
    text: `看一段视频，可获得${num}把钥匙\n是否观看？`,
    yes: '观看视频',
    onYes: () => watchVideo(grantKeys, KEY_VIDEO),
  });
}

/* The window */

const NO_HP = { value: 0, unit: 0 };
/** Position and scale of the boss, and the height from which the next boss drops in. */
const BOSS = { y: 15, scale: 2.2, dropHeight: 280 };

const cellsOf = (gains: readonly Gain[], step: number, size: number): ItemGrid => {
  const grid = new ItemGrid(gains.map(lookOf), 5, step, size);
  gains.forEach((gain, index) => {
    if (gain.kind === 'item') onTap(grid.children[index], () => Main.open('itemDetailsNode', gain.id));
  });
  return grid;
};

/** Shows the boss, the traits and the rewards of a stage. */
function showStage(trial: TrialName, stage: number, parts: TrialParts): void {
  const { bossSp, cengLb, bossAttrLb, giftLayout } = parts;
  const boss = trialStage(trial, stage);
  bossSp.picture = `monster/${boss.look}`;
  bossSp.scale = BOSS.scale;
  cengLb.text = `第${stage}${TRIALS[trial].storey}`;
  bossAttrLb.text = traitLine(boss);
  for (const child of [...giftLayout.children]) child.destroy();
  giftLayout.add(cellsOf(prizesOf(trial, stage), 132, trial === 'slt' ? 116 : 112));
}

/** Shows the demon king's hit points as they were before a fight, so that `showDemonHp` can animate the loss. */
function showHpBefore({ result }: TrialResult, { progress }: TrialParts): void {
  const before = result.won ? NO_HP : NumMath.add(result.hp, result.damage);
  progress.share = NumMath.divideForPer(before, demonHp().full);
}

/** Shows the demon king's remaining hit points, the damage of the last fight, and the bonus for earlier defeats. */
function showDemonHp({ progress, lastDamage, losePer }: TrialParts): void {
  const { full, left } = demonHp();
  const { dmg } = PlayerInfo.userData.mow!;
  progress.text = hpText(left, full);
  tween(progress)
    .to(0.4, { share: NumMath.divideForPer(left, full) })
    .start();
  lastDamage.text = `上局伤害：${dmg ? NumMath.numToString(dmg) : 0}`;
  losePer.text = losses() > 0 ? `最终伤害加成：${10 * losses()}%` : '';
}

/** Lets the boss jump after the player has lost. */
function jumpForJoy({ bossSp }: TrialParts): void {
  const hop = tween(bossSp);
  for (let i = 0; i < 2; i++) hop.to(0.16, { y: BOSS.y + 54 }, 'quadOut').to(0.16, { y: BOSS.y }, 'quadIn');
  hop.start();
}

/** Lets the next boss drop in. */
function dropInNextBoss(trial: TrialName, parts: TrialParts): void {
  const { bossSp } = parts;
  showStage(trial, nextStage(trial), parts);
  bossSp.y = BOSS.y + BOSS.dropHeight;
  tween(bossSp)
    .to(0.3, { y: BOSS.y }, 'quadIn')
    .to(0.07, { scaleY: 0.8 * BOSS.scale })
    .to(0.16, { scaleY: BOSS.scale }, 'backOut')
    .start();
}

/** Moves on to the next stage after a victory: the tower moves down by one storey. */
function goToNextStage(trial: TrialName, parts: TrialParts): void {
  const { towerNode, bossSp } = parts;
  const { y } = towerNode;
  bossSp.picture = '';
  if (trial === 'mowang') {
    dropInNextBoss(trial, parts);
    return;
  }
  tween(towerNode)
    .to(0.6, { y: y - STOREY_HEIGHT }, 'quadInOut')
    .call(() => {
      towerNode.y = y;
      dropInNextBoss(trial, parts);
    })
    .start();
}

/** Opens the window of a trial. `finished` is the fight that the player has just finished. */
export function sltWindow(trial: TrialName, finished?: TrialResult): GameWindow | undefined {
  beginTrials();
  const isDemon = trial === 'mowang';
  const { node, parts } = trialLayout(isDemon ? 'demon' : 'tower');
  const window = new FullScreenWindow(node, (space) => arrangeTrial(parts, space));
  showStage(trial, finished?.stage ?? nextStage(trial), parts);
  if (isDemon && finished) showHpBefore(finished, parts);
  else if (isDemon) showDemonHp(parts);
  showTryPrice(trial, { free: parts.freeLb, cost: parts.costLb, start: parts.enter });
  watchRecords(
    parts.keys,
    () => itemCount(TRIALS[trial].key),
    (held) => {
      parts.keyNum.text = String(held);
    },
  );

  onTap(parts.close, () => window.close());
  onTap(parts.addKey, () => (isDemon ? Main.open('buyItem', TRIALS.mowang.key) : offerKeys()));
  parts.help.tapped = () => Main.open('sltHelp', trial);
  parts.enter.tapped = () => {
    if (game.gifting || Main.acting) return;
    if (canTry(trial)) {
      enterTrial(trial);
      window.close();
      return;
    }
    const { noKeyText } = TRIALS[trial];
    if (!isDemon) return tip(noKeyText);
    // Invitations can be bought: show the message above the purchase popup.
    tip(noKeyText, { startY: 370, rise: 60 });
    Main.open('buyItem', TRIALS.mowang.key);
  };

  if (finished) {
    const showOutcome = () => {
      if (finished.result.won) goToNextStage(trial, parts);
      else jumpForJoy(parts);
      if (isDemon) showDemonHp(parts);
    };
    // Wait for the next tick, so that the popup opens above this window.
    after(0, () => Main.open('sltEnd', trial, finished, showOutcome));
  }
  return window;
}

/** Opens the popup with the result of a fight. The rewards have already been granted. */
export function sltEnd(
  trial: TrialName,
  { stage, result, gains }: TrialResult,
  onClosed: () => void,
): GameWindow | undefined {
  const isDemon = trial === 'mowang';
  // After a defeat, the player can go on to the upgrades of a cannon that fought.
  const [cannon] = result.won ? [] : savedLineUp(trial);
  const { node, parts } = outcomePopup(result.won, { showsBossHp: isDemon, hasUpgradeButton: cannon !== undefined });
  if (!result.won) parts.words.text = isDemon ? '魔王剩余血量' : '强化炮台后再来挑战';
  parts.gifts.add(cellsOf(gains, gains.length > 3 ? 126 : 160, 112));
  if (trial === 'slt') parts.gifts.y = -8;
  else {
    const [left, full] = result.won ? [NO_HP, fullHp(stage)] : [result.hp, NumMath.add(result.hp, result.damage)];
    parts.bossHp.share = NumMath.divideForPer(left, full);
    parts.bossHp.text = hpText(left, full);
  }
  parts.okBtn.tapped = () => {
    const from = parts.okBtn.toWorld();
    if (gains.length === 0) node.close();
    else if (!game.gifting) node.closeAfter((done) => game.getGiftAct(gains, { from, landed: done, shown: true }));
  };
  parts.growBtn.tapped = () => node.close(() => Main.open('starCannon', starDetail(cannon.d)!));
  node.onClosed(onClosed);
  return node;
}

/** Opens the rules of a trial or, with `stage`, the explanation of its monsters' traits. */
export function sltHelp(trial: TrialName, stage?: number): GameWindow | undefined {
  return stage
    ? new TextPopup('BOSS特性', traitHelp(trialStage(trial, stage)))
    : new TextPopup('玩法说明', helpOf(trial));
}
