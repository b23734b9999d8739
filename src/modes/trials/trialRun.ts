import type { FightResult } from '../../battle/core/model.ts';
import { checkConnect } from '../../core/connection.ts';
import type { Gain } from '../../core/gains.ts';
import { NumMath } from '../../core/numMath.ts';
import type { BigNum } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { vipLevelFor, vipOpens } from '../../core/vip.ts';
import { TICKS_PER_SECOND } from '../../engine/clock.ts';
import { eachTick } from '../../engine/component.ts';
import { fights, Global, game, Main, monsters, PlayerInfo } from '../../singletons.ts';
import { readyGrey } from '../../ui/popup.ts';
import { onTap } from '../../ui/tap.ts';
import { availableCannons, mapOf, savedLineUp, saveLineUp } from './lineUp.ts';
import { cannonCountLine, fightFooter, fightHeader } from './runLayout.ts';
import { TRIALS, type TrialName, trialStage } from './trials.ts';
import { canTry, cycleSpeed, demonHp, losses, nextStage, payTry, saveResult, speedBonus } from './tries.ts';
import { showTryPrice } from './tryPrice.ts';

/** Maximum number of cannons in a fight. */
const MAX_CANNONS = 6;
/** Time limit of a fight. */
const TIME_LIMIT = 60;
/** Additional steps per tick that complete the whole fight in one tick; used for skipping. */
const SKIP_SPEED = TIME_LIMIT * TICKS_PER_SECOND - 1;
/** Ticks between two updates of the boss's hit points, to keep the number readable. */
const HP_INTERVAL = 6;

/** Result of a fight. The trial window shows it before the next stage. */
export interface TrialResult {
  stage: number;
  result: FightResult;
  gains: readonly Gain[];
}

type Header = ReturnType<typeof fightHeader>['parts'];
type Footer = ReturnType<typeof fightFooter>['parts'];

export const hpText = (hp: BigNum, full: BigNum): string => `${NumMath.numToString(hp)}/${NumMath.numToString(full)}`;

/** Updates the clock and the boss's hit points during the fight. */
function updateDuringFight({ sltTop, time, mwBossHp2 }: Header): void {
  let shown = -1;
  let hp: BigNum | undefined;
  eachTick(sltTop, () => {
    const { now } = fights;
    const left = now?.running ? Math.ceil(TIME_LIMIT - now.time / TICKS_PER_SECOND) : TIME_LIMIT;
    if (left !== shown) time.text = `剩余时间：${left}秒`;
    shown = left;
    const boss = monsters.monstersJs[0];
    if (!mwBossHp2.active || !boss || boss.hp === hp || now!.time % HP_INTERVAL > 0) return;
    hp = boss.hp;
    mwBossHp2.share = boss.hpPer;
    mwBossHp2.text = hpText(hp, boss.oHp);
  });
}

/** Connects the buttons for speed, skipping and damage numbers. */
function connectSpeedButtons({ speed, pass, damage }: Footer): void {
  const { slt } = PlayerInfo.userData;
  const show = () => {
    speed.caption = `${1 + speedBonus()}倍速`;
    game.sltDamageHide = slt!.hideD === 1;
    damage.colour = game.sltDamageHide ? 'grey' : 'blue';
  };
  show();
  // Skipping needs a VIP level, which only exists in the pay edition.
  if (!Global.payGame) pass.colour = 'grey';
  speed.tapped = () => {
    if (game.tiaoguo || !cycleSpeed()) return;
    game.doubleSpeed = speedBonus();
    show();
  };
  pass.tapped = () => {
    if (!vipOpens('skipTrial')) {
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
function refusalOf(trial: TrialName, cannons: number): string | undefined {
  if (!canTry(trial)) return TRIALS[trial].short;
  if (cannons === 0) return '请拖动炮台上场';
  return cannons > MAX_CANNONS ? `最多只能上场${MAX_CANNONS}个炮台` : undefined;
}

/** Opens the next stage of a trial on the battle page, where the player places cannons and then starts the fight. */
export function enterTrial(trial: TrialName): void {
  const stage = nextStage(trial);
  const { title, storey } = TRIALS[trial];
  const { node: headerNode, parts: header } = fightHeader(`${title} 第${stage}${storey}`);
  const { node: footerNode, parts: buttons } = fightFooter();
  const { node: countNode, parts: countLine } = cannonCountLine();
  const pieces = savedLineUp(trial);
  game.openFight(
    { kind: trial, ...mapOf(trial, stage), pieces, grid: () => availableCannons(pieces) },
    { head: headerNode, foot: footerNode, note: countNode },
  );
  game.doubleSpeed = 0;
  updateDuringFight(header);
  connectSpeedButtons(buttons);
  showTryPrice(trial, buttons);

  let shown = -1;
  eachTick(countNode, () => {
    const { length } = game.mapBoxData!;
    if (length === shown) return;
    shown = length;
    const colour = length > MAX_CANNONS ? '#FF0000' : '#FFFFFF';
    countLine.text.text = `请合理选择上阵炮台，已上阵<color=${colour}>${length}/${MAX_CANNONS}</color>个炮台`;
  });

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
    payTry(trial);
    saveLineUp(trial, game.mapBoxData!);
    const demon = trial === 'mowang';
    readyGrey();
    fights.start(
      { stage: trialStage(trial, stage), losses: losses(), ...(demon && { bossHp: demonHp().left }) },
      (result) => leave({ stage, result, gains: saveResult(trial, result) }),
    );
    tip('开始挑战');
    game.doubleSpeed = speedBonus();
    game.showBoard(false);
    for (const part of [countNode, buttons.cost, buttons.start]) part.active = false;
    buttons.free.active = true;
    buttons.free.text = '挑战已经开始，场上不能进行任何操作';
    buttons.free.y = 96;
    buttons.tiaozhanBtns.active = true;
    if (!demon) return;
    header.clock.x = -210;
    header.mwBossHp2.active = true;
    header.mwBossHp2.share = 1;
    header.mwBossHp2.text = hpText(demonHp().left, demonHp().left);
  };
}
