import type { MonstersApi, WaveDelay } from '../contracts/battlePage.ts';
import { Component } from '../engine/component.ts';
import type { Point } from '../engine/node.ts';
import { PlayerInfo, stageAct } from '../singletons.ts';
import { cellAt, FIELD_SIZE } from './core/field.ts';
import type { Battle, Monster } from './core/model.ts';
import { buildWave, clearMonsters, isFieldEmpty, tapMonster } from './core/waves.ts';
import { restoreStages } from './stages.ts';

/** Maximum distance between a tap and the centre of a monster, before the field's scale. */
const TAP_DISTANCE = 56;

/** Starts the waves of the player's own field, and changes the stage when they end. */
export class Monsters extends Component implements MonstersApi {
  readonly #battle: Battle;
  readonly #delays = new Set<WaveDelay>();

  constructor(battle: Battle) {
    super();
    this.#battle = battle;
  }

  protected override load(): void {
    const { bossGift, unlocked } = PlayerInfo.userData;
    // Popups that were still pending when the player left come before the first wave.
    if (bossGift) this.delayWave('getBossGift');
    if (unlocked) this.delayWave('unlock');
    this.startNextWave();
    this.node.width = FIELD_SIZE;
    this.node.height = FIELD_SIZE;
    this.node.touch = { start: (touch) => this.#tap(this.node.fromWorld(touch)) };
  }

  /** Makes the cannons aim at the tapped monster. Returns false for other touches, so that pieces can be dragged. */
  #tap({ x, y }: Point): boolean {
    const { field } = this.#battle;
    const cell = cellAt(field, x, y);
    if (cell && cell.type > 0) return false;
    let nearest: Monster | undefined;
    let nearestDistance = TAP_DISTANCE * field.scale;
    for (const monster of this.monstersJs) {
      const distance = Math.hypot(monster.x - x, monster.y - y);
      if (monster.die || distance > nearestDistance) continue;
      nearest = monster;
      nearestDistance = distance;
    }
    if (nearest) tapMonster(this.#battle, nearest);
    return nearest !== undefined;
  }

  get time(): number {
    return this.#battle.wave.time;
  }
  set time(steps: number) {
    this.#battle.wave.time = steps;
  }

  get headTime(): number {
    return this.#battle.wave.headTime;
  }

  get monsterCount(): number {
    return this.#battle.wave.monsterCount;
  }

  get monstersJs(): readonly Monster[] {
    return this.#battle.wave.monstersJs;
  }

  setStageMonsterList(): void {
    buildWave(this.#battle);
  }

  get pauseStage(): boolean {
    return this.#delays.size > 0;
  }

  delayWave(reason: WaveDelay): void {
    this.#delays.add(reason);
  }

  endDelay(reason: WaveDelay): void {
    if (this.#delays.delete(reason) && isFieldEmpty(this.#battle.wave)) this.startNextWave();
  }

  /** Moves to the next stage after all monsters have died. Starts the next wave, unless a popup has to come first. */
  cleared(): void {
    restoreStages(PlayerInfo.userData);
    stageAct.stageUp();
    // The wave has already started if a popup was opened and closed in the meantime.
    if (isFieldEmpty(this.#battle.wave)) this.startNextWave();
  }

  /** Moves back to the previous stage after a monster got through. */
  lost(): void {
    stageAct.stageDown();
    this.startNextWave();
  }

  /** Starts the next wave, unless something delays it. */
  startNextWave(): void {
    if (!this.pauseStage) this.setStageMonsterList();
  }

  clsAll(): void {
    clearMonsters(this.#battle);
  }

  setTalouBuff(): void {
    for (const monster of this.monstersJs) if (!monster.die) monster.refreshHp();
  }

  updateDo(steps: number): void {
    const battle = this.#battle;
    const { fight } = battle;
    battle.tick();
    // When a special fight ends or its monsters escape, skip the remaining steps of this tick.
    for (let i = 0; i < steps && battle.fight === fight; i++) {
      battle.step();
      if (fight && battle.wave.escapeTime > 0) break;
    }
  }
}
