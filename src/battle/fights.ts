import type { FightGrid, FightPlan, FightsApi } from '../contracts/battlePage.ts';
import type { BigNum, MapRecord } from '../core/records.ts';
import { boxsMap, composeBoxs, Global, game, PlayerInfo, stageAct } from '../singletons.ts';
import { battleEnv } from './battleEnv.ts';
import { leaveFight, openFight, startFight } from './core/fights.ts';
import type { Battle, Fight, FightResult, FightWave } from './core/model.ts';
import { normalMonsterHp } from './core/waveLists.ts';
import type { Monsters } from './monsters.ts';

/** Opens special fights on the battle page, and returns to the player's own field and merge grid afterwards. */
export class Fights implements FightsApi {
  readonly #battle: Battle;
  readonly #waves: Monsters;
  #ended: (result: FightResult) => void = () => {};

  constructor(battle: Battle, waves: Monsters) {
    this.#battle = battle;
    this.#waves = waves;
  }

  get now(): Readonly<Fight> | undefined {
    return this.#battle.fight;
  }

  monsterHp(stage: number): BigNum {
    return normalMonsterHp(stage, battleEnv, this.#battle.field.mapIndex);
  }

  open({ grid, ...map }: FightPlan): void {
    composeBoxs.clsSelect();
    stageAct.clsTip();
    openFight(this.#battle, map);
    this.#showLists(map.pieces, grid());
  }

  start(wave: FightWave, ended: (result: FightResult) => void): void {
    composeBoxs.clsSelect();
    this.#ended = ended;
    startFight(this.#battle, wave);
    this.#updateFlags();
  }

  end(result: FightResult): void {
    this.#updateFlags();
    this.#ended(result);
  }

  leave(): void {
    if (!this.now) return;
    composeBoxs.clsSelect();
    leaveFight(this.#battle, PlayerInfo);
    this.#showLists();
    boxsMap.checkIsNextMap();
    this.#waves.startNextWave();
  }

  /** Makes the merge grid show the lists of the fight, or the player's own without arguments. */
  #showLists(map?: MapRecord[], grid?: FightGrid): void {
    const isChallenge = this.now?.kind === 'challenge';
    game.mapBoxData = map;
    game.tiaozhanBox = isChallenge ? grid : undefined;
    game.sltBoxs = isChallenge ? undefined : grid;
    this.#updateFlags();
    composeBoxs.redraw();
    composeBoxs.shiftBoxsType(1, true);
  }

  /** Updates the fields by which other features see the state of the fight. */
  #updateFlags(): void {
    const { now } = this;
    const isChallenge = now?.kind === 'challenge';
    const running = now?.running === true;
    Global.tiaozhaning = isChallenge;
    Global.tiaozhanStart = isChallenge && running;
    game.sltStart = !isChallenge && running;
  }
}
