import type { Node, Point } from '../engine/node.ts';
import { GameAudio, Main } from '../singletons.ts';
import { type MonsterField, MonsterLayer } from '../ui/field/monsterLayer.ts';
import { ShotLayer } from '../ui/field/shotLayer.ts';
import { BossBars } from './bossBars.ts';
import { ESCAPE_TICKS } from './core/constants.ts';
import type { Battle, Monster } from './core/model.ts';
import { FieldView } from './fieldView.ts';
import { HitNumbers } from './hitNumbers.ts';

/** Scale of the boss in a trial, where it has the same picture as the other monsters. */
const TRIAL_BOSS = 1.5;

const createMonsterField = (battle: Battle): MonsterField<Monster> => ({
  get monsters() {
    return battle.wave.monstersJs;
  },
  get scale() {
    return battle.field.scale;
  },
  get cellSize() {
    return battle.field.cellSize;
  },
  get bossScale() {
    return battle.fight && battle.fight.kind !== 'challenge' ? TRIAL_BOSS : 1;
  },
  escapeProgress: () => 1 - battle.wave.escapeTime / ESCAPE_TICKS,
});

/** Draws the battle: the field, its monsters and shots, hit numbers and the health bars of bosses. */
export class BattleView {
  readonly field: FieldView;
  readonly monsters: MonsterLayer<Monster>;
  readonly numbers: HitNumbers;
  readonly #battle: Battle;
  readonly #mapNode: Node;
  readonly #monsterField: MonsterField<Monster>;
  readonly #shots: ShotLayer;
  readonly #bossBars: BossBars;

  constructor(battle: Battle, mapBgNode: Node, mapNode: Node) {
    // Keep these nodes below everything that the page adds to `mapNode`.
    const addLayer = <N extends Node>(node: N): N => {
      node.order = -1;
      return mapNode.add(node);
    };
    this.#battle = battle;
    this.#mapNode = mapNode;
    this.#monsterField = createMonsterField(battle);
    this.field = addLayer(new FieldView(mapBgNode));
    this.monsters = addLayer(new MonsterLayer<Monster>('monsters'));
    this.#shots = addLayer(new ShotLayer('bullet', 'lightning', 'laser'));
    this.#bossBars = addLayer(new BossBars('bossBars'));
    this.numbers = new HitNumbers(mapNode);
    // Monsters move all the time. Drawing them separately keeps the rest of the page cached.
    this.monsters.useRenderGroup();
    this.#shakeField();
  }

  /** Shakes the field when a boss comes or dies, and when the gate collapses. */
  #shakeField(): void {
    this.monsters.onBossLanded = (boss) => {
      this.field.shake();
      // The demon king has its own health bar above the field.
      if (this.#battle.fight?.kind !== 'mowang') this.#bossBars.show(boss);
    };
    this.monsters.onBossBurst = () => this.field.shake();
    this.field.gate.collapsed = () => {
      this.field.shake();
      GameAudio?.playEff('ruin');
    };
  }

  /** Returns the position of a monster, relative to the centre of the screen. */
  positionOf({ x, y }: Monster): Point {
    return this.#mapNode.toWorld({ x, y });
  }

  /** Called once per tick. While another page or window covers the battle, it continues without being drawn. */
  draw(): void {
    if (this.#mapNode.parent?.opacity === 0 || Main.hidden) return;
    const { field: battlefield, shots } = this.#battle;
    this.field.draw(battlefield);
    this.field.orbs.draw(shots.list, battlefield);
    this.monsters.draw(this.#monsterField);
    this.#shots.draw(shots.list, battlefield);
    this.#bossBars.y = this.field.ground.rim;
    this.#bossBars.draw();
  }
}
