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
import { groundOf, keepLineUp, savedLineUp, waitingCannons } from './lineUp.ts';
import { lineUp, runFoot, runTop } from './runLayout.ts';
import { TRIALS, type TrialName, trialStage } from './trials.ts';
import { canTry, cycleSpeed, demonHp, losses, payTry, settle, speedBonus, stageIndex } from './tries.ts';
import { keepPrice } from './tryPrice.ts';

/** Maximum number of cannons in a fight. */
const MOST = 6;
/** Time limit of a fight. */
const SECONDS = 60;
/** Additional steps per tick that complete the whole fight in one tick; used for skipping. */
const ALL = SECONDS * TICKS_PER_SECOND - 1;
/** Ticks between two updates of the boss's hit points, to keep the number readable. */
const GLANCE = 6;

/** Result of a fight. The trial window shows it before the next stage. */
export interface Ended {
  stage: number;
  result: FightResult;
  gains: readonly Gain[];
}

type Top = ReturnType<typeof runTop>['parts'];
type Foot = ReturnType<typeof runFoot>['parts'];

export const hpText = (hp: BigNum, full: BigNum): string => `${NumMath.numToString(hp)}/${NumMath.numToString(full)}`;

/** Updates the clock and the boss's hit points during the fight. */
function watch({ sltTop, time, mwBossHp2 }: Top): void {
  let shown = -1;
  let hp: BigNum | undefined;
  eachTick(sltTop, () => {
    const { now } = fights;
    const left = now?.running ? Math.ceil(SECONDS - now.time / TICKS_PER_SECOND) : SECONDS;
    if (left !== shown) time.text = `剩余时间：${left}秒`;
    shown = left;
    const boss = monsters.monstersJs[0];
    if (!mwBossHp2.active || !boss || boss.hp === hp || now!.time % GLANCE > 0) return;
    hp = boss.hp;
    mwBossHp2.share = boss.hpPer;
    mwBossHp2.text = hpText(hp, boss.oHp);
  });
}

/** Connects the buttons for speed, skipping and damage numbers. */
function connectPace({ speed, pass, damage }: Foot): void {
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
    game.doubleSpeed = ALL;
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
function refusal(trial: TrialName, cannons: number): string | undefined {
  if (!canTry(trial)) return TRIALS[trial].short;
  if (cannons === 0) return '请拖动炮台上场';
  return cannons > MOST ? `最多只能上场${MOST}个炮台` : undefined;
}

/** Opens the next stage of a trial on the battle page, where the player places cannons and then starts the fight. */
export function enterTrial(trial: TrialName): void {
  const stage = stageIndex(trial);
  const { title, storey } = TRIALS[trial];
  const { node: head, parts: top } = runTop(`${title} 第${stage}${storey}`);
  const { node: foot, parts: below } = runFoot();
  const { node: note, parts: line } = lineUp();
  const pieces = savedLineUp(trial);
  game.openFight(
    { kind: trial, ...groundOf(trial, stage), pieces, grid: () => waitingCannons(pieces) },
    { head, foot, note },
  );
  game.doubleSpeed = 0;
  watch(top);
  connectPace(below);
  keepPrice(trial, below);

  let shown = -1;
  eachTick(note, () => {
    const { length } = game.mapBoxData!;
    if (length === shown) return;
    shown = length;
    const colour = length > MOST ? '#FF0000' : '#FFFFFF';
    line.text.text = `请合理选择上阵炮台，已上阵<color=${colour}>${length}/${MOST}</color>个炮台`;
  });

  const leave = (ended?: Ended) => {
    game.closeFight();
    game.sltHelp?.close();
    Main.open('sltWindow', trial, ended);
  };
  onTap(top.close, () => {
    if (!game.tiaoguo) leave();
  });
  top.traits.tapped = () => Main.open('sltHelp', trial, stage);

  below.start.tapped = () => {
    const no = refusal(trial, game.mapBoxData!.length);
    if (no) tip(no);
    if (no || checkConnect()) return;
    payTry(trial);
    keepLineUp(trial, game.mapBoxData!);
    const demon = trial === 'mowang';
    readyGrey();
    fights.start(
      { stage: trialStage(trial, stage), losses: losses(), ...(demon && { bossHp: demonHp().left }) },
      (result) => leave({ stage, result, gains: settle(trial, result) }),
    );
    tip('开始挑战');
    game.doubleSpeed = speedBonus();
    game.showBoard(false);
    for (const part of [note, below.cost, below.start]) part.active = false;
    below.free.active = true;
    below.free.text = '挑战已经开始，场上不能进行任何操作';
    below.free.y = 96;
    below.tiaozhanBtns.active = true;
    if (!demon) return;
    top.clock.x = -210;
    top.mwBossHp2.active = true;
    top.mwBossHp2.share = 1;
    top.mwBossHp2.text = hpText(demonHp().left, demonHp().left);
  };
}
