import type { FightResult } from '../../battle/core/model.ts';
import { checkConnect } from '../../core/connection.ts';
import type { Gain } from '../../core/gains.ts';
import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { hasVipFeature, vipLevelFor } from '../../core/vip.ts';
import { TICKS_PER_SECOND } from '../../engine/clock.ts';
import { eachTick } from '../../engine/component.ts';
import { fights, Global, game, Main, monsters, PlayerInfo } from '../../singletons.ts';
import { prepareGreyPopup } from '../../ui/popup.ts';
import { onTap } from '../../ui/tap.ts';
import { availableCannons, mapOf, savedLineUp, saveLineUp } from './lineUp.ts';
import { cannonCountLine, fightFooter, fightHeader } from './trialFightLayout.ts';
import { TIME_LIMIT, TRIALS, type TrialName, trialStage } from './trials.ts';
import { canTry, cycleSpeed, demonHp, losses, nextStage, payTry, saveResult, speedBonus } from './tries.ts';
import { showTryPrice } from './tryPrice.ts';

/** Maximum number of cannons in a fight. */
const MAX_CANNONS = 6;
/** Additional simulation steps per tick for skipping a fight: the whole fight takes a single tick. */
const SKIP_SPEED = TIME_LIMIT * TICKS_PER_SECOND - 1;
/** Ticks between two updates of the boss's hit points. Fewer would make the number unreadable. */
const HP_INTERVAL = 6;

/** Result of a fight. The trial window shows it before the next stage. */
export interface TrialResult {
  stage: number;
  result: FightResult;
  gains: readonly Gain[];
}

type Header = ReturnType<typeof fightHeader>['parts'];
type Footer = ReturnType<typeof fightFooter>['parts'];

/** Formats remaining and initial hit points. */
export const hpText = (hp: BigNum, full: BigNum): string => `${NumMath.numToString(hp)}/${NumMath.numToString(full)}`;

/** Updates the clock and the boss's hit points during the fight. */
function updateDuringFight({ sltTop, time, mwBossHp2 }: Header): void {
  let shownSeconds = -1;
  let shownHp: BigNum | undefined;
  eachTick(sltTop, () => {
    const { now: fight } = fights;
    const secondsLeft = fight?.running ? Math.ceil(TIME_LIMIT - fight.time / TICKS_PER_SECOND) : TIME_LIMIT;
    if (secondsLeft !== shownSeconds) time.text = `剩余时间：${secondsLeft}秒`;
    shownSeconds = secondsLeft;
    const boss = monsters.monstersJs[0];
    if (!mwBossHp2.active || !boss || boss.hp === shownHp || fight!.time % HP_INTERVAL > 0) return;
    shownHp = boss.hp;
    mwBossHp2.share = boss.hpPer;
    mwBossHp2.text = hpText(boss.hp, boss.fullHp);
  });
}

/** Connects the buttons for speed, skipping and damage numbers. */
function connectFightButtons({ speed, pass, damage }: Footer): void {
  const { slt } = PlayerInfo.userData;
  const show = () => {
    speed.caption = `${1 + speedBonus()}倍速`;
    game.sltDamageHide = slt!.hideD === 1;
    damage.colour = game.sltDamageHide ? 'grey' : 'blue';
  };
  show();
  // Skipping needs a VIP level, and only the pay edition has VIP levels.
  if (!Global.payGame) pass.colour = 'grey';
  speed.tapped = () => {
    if (game.tiaoguo || !cycleSpeed()) return;
    game.doubleSpeed = speedBonus();
    show();
  };
  pass.tapped = () => {
    if (!hasVipFeature('skipTrial')) {
      tip(Global.payGame ? `该功能需要VIP${vipLevelFor('skipTrial')}` : '该功能暂未开放');
      return;
    }
    game.doubleSpeed = SKIP_SPEED;
    game.tiaoguo = true;
  };
  damage.tapped = () => {
    if (slt!.hideD) delete slt!.hideD;
    else slt!.hideD = 1;
    PlayerInfo.saveUserData('userData');
    show();
  };
}

/** Returns the reason why the fight can't start. */
function refusalOf(trial: TrialName, cannonCount: number): string | undefined {
  if (!canTry(trial)) return TRIALS[trial].noKeyText;
  if (cannonCount === 0) return '请拖动炮台上场';
  return cannonCount > MAX_CANNONS ? `最多只能上场${MAX_CANNONS}个炮台` : undefined;
}

/** Keeps the number of placed cannons up to date. It turns red if there are too many. */
function showCannonCount({ node, parts }: ReturnType<typeof cannonCountLine>): void {
  let shownCount = -1;
  eachTick(node, () => {
    const count = game.mapBoxData!.length;
    if (count === shownCount) return;
    shownCount = count;
    const colour = count > MAX_CANNONS ? '#FF0000' : '#FFFFFF';
    parts.text.text = `请合理选择上阵炮台，已上阵<color=${colour}>${count}/${MAX_CANNONS}</color>个炮台`;
  });
}

/** Pays for a try and starts the fight. After the fight, saves the result and passes it to `onEnd`. */
function startFight(trial: TrialName, stage: number, onEnd: (finished: TrialResult) => void): void {
  payTry(trial);
  saveLineUp(trial, game.mapBoxData!);
  prepareGreyPopup();
  fights.start(
    { stage: trialStage(trial, stage), losses: losses(), ...(trial === 'mowang' && { bossHp: demonHp().left }) },
    (result) => onEnd({ stage, result, gains: saveResult(trial, result) }),
  );
  tip('开始挑战');
  game.doubleSpeed = speedBonus();
  game.showBoard(false);
}

/** Replaces the start button and the price by the buttons for the running fight. */
function showFightButtons({ free, cost, start, tiaozhanBtns }: Footer): void {
  cost.active = false;
  start.active = false;
  free.active = true;
  free.text = '挑战已经开始，场上不能进行任何操作';
  free.y = 96;
  tiaozhanBtns.active = true;
}

/** Makes room for the demon king's hit points beside the clock. */
function showBossHp({ clock, mwBossHp2 }: Header): void {
  const { left } = demonHp();
  clock.x = -210;
  mwBossHp2.active = true;
  mwBossHp2.share = 1;
  mwBossHp2.text = hpText(left, left);
}

/** Opens the next stage of a trial on the battle page, where the player places cannons and then starts the fight. */
export function enterTrial(trial: TrialName): void {
  const stage = nextStage(trial);
  const { title, storey } = TRIALS[trial];
  const { node: headerNode, parts: header } = fightHeader(`${title} 第${stage}${storey}`);
  const { node: footerNode, parts: buttons } = fightFooter();
  const countLine = cannonCountLine();
  const pieces = savedLineUp(trial);
  game.openFight(
    { kind: trial, ...mapOf(trial, stage), pieces, grid: () => availableCannons(pieces) },
    { head: headerNode, foot: footerNode, note: countLine.node },
  );
  game.doubleSpeed = 0;
  updateDuringFight(header);
  connectFightButtons(buttons);
  showTryPrice(trial, buttons);
  showCannonCount(countLine);

  const leave = (finished?: TrialResult) => {
    game.closeFight();
    game.sltHelp?.close();
    Main.open('sltWindow', trial, finished);
  };
  onTap(header.close, () => {
    if (!game.tiaoguo) leave();
  });
  header.traits.tapped = () => Main.open('sltHelp', trial, stage);

  buttons.start.tapped = () => {
    const refusal = refusalOf(trial, game.mapBoxData!.length);
    if (refusal) tip(refusal);
    if (refusal || checkConnect()) return;
    startFight(trial, stage, leave);
    countLine.node.active = false;
    showFightButtons(buttons);
    if (trial === 'mowang') showBossHp(header);
  };
}
