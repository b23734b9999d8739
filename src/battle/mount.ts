import { random } from '../core/chance.ts';
import { eachTick } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import { GameAudio, game, Main, publish, stageAct } from '../singletons.ts';
import { type MonsterField, MonsterLayer } from '../ui/field/monsterLayer.ts';
import { ShotLayer } from '../ui/field/shotLayer.ts';
import { RoundButton } from '../ui/roundButton.ts';
import { battleEnv } from './battleEnv.ts';
import { BossBars } from './bossBars.ts';
import { BoxsMap } from './boxsMap.ts';
import { createBattle } from './core/battle.ts';
import { ESCAPE_TICKS } from './core/constants.ts';
import type { Battle, BattleEvents, Monster } from './core/model.ts';
import { FieldView } from './fieldView.ts';
import { Fights } from './fights.ts';
import { HitNumbers } from './hitNumbers.ts';
import { rewardKill } from './killRewards.ts';
import { Monsters } from './monsters.ts';
import { StageAct } from './stageAct.ts';
import { StageStrip } from './stageStrip.ts';
import { StageTip } from './stageTip.ts';

/** Nodes of the battle page that belong to the battle. */
export interface BattleNodes {
  /** Background of the field. */
  mapBgNode: Node;
  /** The field with its monsters and shots. Its origin is the centre of the field. */
  mapNode: Node;
  /** Centre of the strip that shows the stages. */
  stripNode: Node;
  /** Numbers for damage and gains. */
  numberNode: Node;
  /** Above everything else on the page, for the stage banner and flying pictures. */
  flyNode: Node;
}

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
  get bosses() {
    return battle.fight && battle.fight.kind !== 'challenge' ? TRIAL_BOSS : 1;
  },
  escaped: () => 1 - battle.wave.escapeTime / ESCAPE_TICKS,
});

/** Creates the battle, adds it to the nodes of its page and publishes its interfaces. */
export function mountBattle({ mapBgNode, mapNode, stripNode, numberNode, flyNode }: BattleNodes): void {
  // Keep these nodes below everything that the page adds to `mapNode`.
  const layer = <N extends Node>(node: N): N => {
    node.order = -1;
    return mapNode.add(node);
  };
  const field = layer(new FieldView(mapBgNode));
  const walkers = layer(new MonsterLayer<Monster>('monsters'));
  const flyers = layer(new ShotLayer('bullet', 'lightning', 'laser'));
  // These nodes change all the time. Drawing them separately keeps the rest of the page cached.
  for (const busy of [walkers, numberNode, flyNode]) busy.useRenderGroup();
  const bossBars = layer(new BossBars('bossBars'));
  walkers.bossCame = (boss) => {
    field.tremble();
    // The demon king has its own health bar above the field.
    if (fights.now?.kind !== 'mowang') bossBars.show(boss);
  };
  walkers.bossFell = () => field.tremble();
  field.gate.collapsed = () => {
    field.tremble();
    GameAudio?.playEff('ruin');
  };
  const numbers = new HitNumbers(mapNode);
  const onPage = ({ x, y }: Monster) => mapNode.toWorld({ x, y });

  const say: BattleEvents = {
    sound: (name) => GameAudio?.playEff(name),
    number: (monster, damage, colour, crit, share) => numbers.show(monster, damage, colour, crit, share),
    dodged: (monster) => numbers.showDodge(monster),
    shaken: (monster, force) => walkers.hurt(monster, force),
    fired: (cell) => field.pieceViewOf(battle.field, cell).fired(),
    killed(monster) {
      walkers.died(monster);
      if (monster.isBoss) GameAudio?.playEff('bossDead');
      rewardKill(onPage(monster));
    },
    portal(road) {
      const boss = battle.wave.portals[road - 1].entry!.type >= 2;
      if (boss) GameAudio?.playEff('bossCome');
      field.gate.rebuild();
      field.ground.stirPortal(road, boss);
    },
    banner: (text, boss) => stageAct.showTip(text, boss),
    escaped() {
      field.gate.collapse();
      game.showDieRed();
    },
    lost: () => waves.lost(),
    cleared: () => waves.cleared(),
    ended(result) {
      // The gate has to be complete while the player prepares the next attempt.
      field.gate.rebuild();
      fights.end(result);
    },
    merged() {},
  };
  const battle = createBattle(battleEnv, say, Math.floor(random() * 2 ** 32));

  const walked = createMonsterField(battle);
  const boxsMap = new BoxsMap(battle);
  const waves = new Monsters(battle);
  const fights = new Fights(battle, waves);
  const strip = stripNode.add(new StageStrip());
  const goBest = stripNode.add(new RoundButton('icon/speed', { size: 56, colour: 'green' }));
  goBest.x = 226;
  const tip = flyNode.add(new StageTip());
  publish('boxsMap', boxsMap);
  publish('monsters', waves);
  publish('bullets', { clsBullets: () => battle.shots.clear() });
  publish('fights', fights);
  publish('stageAct', new StageAct(strip, goBest, tip));

  field.addComponent(boxsMap);
  walkers.addComponent(waves);
  stripNode.addComponent(stageAct as StageAct);
  eachTick(mapNode, () => {
    tip.y = mapNode.y;
    tip.rim = field.ground.rim * mapNode.scale;
    // While another page or window covers the battle, it continues without being drawn.
    if (mapNode.parent?.opacity === 0 || Main.hidden) return;
    field.draw(battle.field);
    field.orbs.draw(battle.shots.list, battle.field);
    walkers.draw(walked);
    flyers.draw(battle.shots.list, battle.field);
    bossBars.y = field.ground.rim;
    bossBars.draw();
  });
}
