import { random } from '../core/chance.ts';
import { eachTick } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import { GameAudio, game, publish, stageAct } from '../singletons.ts';
import { RoundButton } from '../ui/roundButton.ts';
import { battleEnv } from './battleEnv.ts';
import { BattleView } from './battleView.ts';
import { BoxsMap } from './boxsMap.ts';
import { createBattle } from './core/battle.ts';
import type { BattleEvents } from './core/model.ts';
import { Fights } from './fights.ts';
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

/** Creates the battle, adds it to the nodes of its page and publishes its interfaces. */
export function mountBattle({ mapBgNode, mapNode, stripNode, numberNode, flyNode }: BattleNodes): void {
  const events: BattleEvents = {
    sound: (name) => GameAudio?.playEff(name),
    damaged: (monster, damage, colour, crit, share) => view.numbers.show(monster, damage, colour, crit, share),
    dodged: (monster) => view.numbers.showDodge(monster),
    shaken: (monster, force) => view.monsters.hurt(monster, force),
    fired: (cell) => view.field.pieceViewOf(battle.field, cell).fired(),
    killed(monster) {
      view.monsters.died(monster);
      if (monster.isBoss) GameAudio?.playEff('bossDead');
      rewardKill(view.positionOf(monster));
    },
    portal(road) {
      const isBoss = battle.wave.portals[road - 1].entry!.type >= 2;
      if (isBoss) GameAudio?.playEff('bossCome');
      view.field.gate.rebuild();
      view.field.ground.announceMonster(road, isBoss);
    },
    banner: (text, boss) => stageAct.showTip(text, boss),
    escaped() {
      view.field.gate.collapse();
      game.showDieRed();
    },
    lost: () => waves.lost(),
    cleared: () => waves.cleared(),
    ended(result) {
      // The gate has to be complete while the player prepares the next attempt.
      view.field.gate.rebuild();
      fights.end(result);
    },
  };
  const battle = createBattle(battleEnv, events, Math.floor(random() * 2 ** 32));
  const view = new BattleView(battle, mapBgNode, mapNode);
  // These layers change all the time. Drawing them separately keeps the rest of the page cached.
  for (const layer of [numberNode, flyNode]) layer.useRenderGroup();

  const boxsMap = new BoxsMap(battle);
  const waves = new Monsters(battle);
  const fights = new Fights(battle, waves);
  const strip = stripNode.add(new StageStrip());
  const goBest = stripNode.add(new RoundButton('icon/speed', { size: 56, colour: 'green' }));
  goBest.x = 226;
  const tip = flyNode.add(new StageTip());
  const stages = new StageAct(strip, goBest, tip);
  publish('boxsMap', boxsMap);
  publish('monsters', waves);
  publish('bullets', { clsBullets: () => battle.shots.clear() });
  publish('fights', fights);
  publish('stageAct', stages);

  view.field.addComponent(boxsMap);
  view.monsters.addComponent(waves);
  stripNode.addComponent(stages);
  eachTick(mapNode, () => {
    tip.y = mapNode.y;
    tip.rim = view.field.ground.rim * mapNode.scale;
    view.draw();
  });
}
