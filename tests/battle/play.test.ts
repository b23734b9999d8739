import { expect, test } from 'vitest';
import type { Battle, BattlePet, FightKind } from '../../src/battle/core/model.ts';
import type { RoadMonster } from '../../src/battle/core/monster.ts';
import type { Orb } from '../../src/battle/core/orbs.ts';
import { createRandom } from '../../src/battle/core/random.ts';
import { encodeNum } from '../../src/core/encoding.ts';
import type { GridRecord, MapRecord } from '../../src/core/records.ts';
import { mapList } from '../../src/data/mapLayouts.ts';
import { PAGE } from '../../src/data/pages.ts';
import { startGame } from '../startGame.ts';

/** Random play: new monsters have to keep coming, unless there is a known reason to wait. */

/** Maximum number of steps until the first monster, including the introduction, the delay of a boss, and the portal. */
const PATIENCE = 300;

const KINDS: FightKind[] = ['challenge', 'slt', 'mowang'];

/** Starts a game with all kinds of cannons in the grid, and with a pet that shoots regularly. */
function begin(stage: number) {
  const random = createRandom(stage + 1);
  const any = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]!;
  const star = (type: 1 | 2, i: number): GridRecord => {
    const d = { i: 100 * type + i, l: encodeNum(900), star: encodeNum(1 + (i % 9)), fq: `${i % 12}_3` };
    return { lv: any([13, 31]) + (i % 6), d };
  };
  const some = (type: 1 | 2) => Array.from({ length: 24 }, (_, i) => (i % 2 ? { lv: 1 + (i % 12) } : star(type, i)));
  const world = startGame({
    save: {
      userData: { stage, bestStage: stage },
      boxData: { mapBox: [], haveBoxType1: some(1), haveBoxType2: some(2), haveBoxType3: [] },
    },
  });
  world.seconds(1.5);
  let battle!: Battle;
  const pet: BattlePet = {
    isFighting: false,
    newStageTurn: (its) => (battle = its),
    step({ wave, time }) {
      const target = wave.monstersJs[0];
      if (time % 300 === 0 && target)
        battle.firePetBullet({ x: 0, y: 0, target, damage: target.fullHp, critRate: 0, critical: 1 });
    },
  };
  world.boxsMap.pet = pet;
  world.monsters.setStageMonsterList();
  return { world, any, battle };
}

type Play = ReturnType<typeof begin>;

/** Returns the reason why no monsters come, or undefined if they have to come. */
function reason({ world: { game, Guide, Main, monsters, bottom, fights } }: Play): string | undefined {
  if (game.gameOver) return 'the defeat flash';
  if (game.editing) return 'the formation editor';
  if (fights.now) return fights.now.running ? undefined : 'a fight that has not begun';
  if (Guide?.holdsWave) return 'a lesson';
  if (!monsters.pauseStage) return undefined;
  if (Main.covered || Main.isHavePop('unlock') || Main.isHavePop('getBossGift')) return 'a popup';
  return bottom.nowPage === PAGE.battle ? undefined : 'another page';
}

/** Checks that pieces, orbs and monsters on the field are consistent. */
function expectConsistent({ world: { game, fights, PlayerInfo }, battle }: Play): void {
  const { field, wave, shots } = battle;
  const describePiece = ({ type, lv, x, y }: Pick<MapRecord, 'lv' | 'x' | 'y'> & { type: number }) =>
    `${type}:${lv}@${x},${y}`;
  const listed = fights.now ? game.mapBoxData! : PlayerInfo.boxData.mapBox;
  const standing = field.list.filter(({ type }) => type > 0);
  expect(standing.map(describePiece).sort(), 'pieces on the field').toEqual(listed.map(describePiece).sort());
  const lost = (shots.list as Orb[]).filter(({ kind, cannon }) => kind === 'orb' && !standing.includes(cannon));
  expect(lost, 'orbs without a cannon').toEqual([]);
  const astray = (wave.monstersJs as RoadMonster[]).filter(({ way }) => !field.roadPos.includes(way as never));
  expect(astray, 'monsters on a road that is gone').toEqual([]);
}

/** Checks for some frames that monsters come. Stops when an escape begins, so that the next action hits it. */
function watch(play: Play, frames: number): void {
  const { wave } = play.battle;
  let waited = 0;
  for (let i = 0; i < frames; i++) {
    const calm = wave.escapeTime === 0;
    play.world.frames(1);
    if (calm && wave.escapeTime > 0) return;
    waited = wave.monstersJs.length > 0 || reason(play) ? 0 : waited + 1 + play.world.game.doubleSpeed;
    if (waited > PATIENCE) throw new Error('no monsters come, without a known reason');
  }
}

const ACTS: Record<string, (play: Play) => void> = {
  openFight({ world: { fights }, any }) {
    const { initialPath: roads, initialBoxs, ...layout } = any(mapList);
    const pieces = any([initialBoxs.slice(0, 6), []]).map(({ type, x, y }): MapRecord => ({ type, lv: 12, x, y }));
    fights.open({ kind: any(KINDS), layout, roads, pieces, grid: () => ({ 1: [{ lv: 12 }], 2: [] }) });
  },
  startFight({ world: { fights }, any }) {
    const monsters = Array.from({ length: 6 }, () => ({ t: '21', h: any([1, 1e9]), s: any([0.4, 3]) }));
    const stage = { look: 'boss0', difficulty: any([1, 3000]), monsterNum: 3, timeLimit: any([5, 60]) };
    const leaves = any([true, false]);
    fights.start(fights.now?.kind === 'challenge' ? { monsters } : { stage }, () => leaves && fights.leave());
  },
  leaveFight: ({ world: { fights } }) => fights.leave(),
  editRoads(play) {
    const { game, boxsMap, fights, PlayerInfo } = play.world;
    const cell = play.battle.field.list.find((other) => other.isRoad && boxsMap.checkRoad(other));
    if (fights.now || !cell) return;
    game.editing = true;
    PlayerInfo.boxData.mapBox.push({ type: 1, lv: 1, x: cell.x, y: cell.y });
    boxsMap.setPao(cell, { type: 1, lv: 1 });
    boxsMap.showPath();
    watch(play, 30);
    game.editing = false;
  },
  grab({ world: { stage, boxsMap }, battle, any }) {
    const [from, to] = [0, 1].map(() => any(battle.field.list)).map(({ x, y }) => boxsMap.getPosByColRow(x, y));
    stage.touches.start(1, from!.x, from!.y);
    stage.touches.move(1, to!.x, to!.y);
  },
  drop: ({ world }) => world.stage.touches.end(1),
  clearMonsters: ({ world }) => world.monsters.clsAll(),
  clearShots({ world: { bullets, boxsMap } }) {
    bullets.clsBullets();
    boxsMap.resetFQ();
  },
  placeBest: ({ world }) => world.boxsMap.bestMap(),
  clearField: ({ world }) => world.boxsMap.bestMap('clsAll'),
  reopenField: ({ world }) => world.boxsMap.initMap(),
  returnToBestStage: ({ world }) => world.stageAct.goBestStage(),
  turnPage: ({ world, any }) => world.bottom.btnEvent(undefined, any(Object.values(PAGE))),
  returnToBattle({ world: { bottom, fights } }) {
    fights.leave();
    bottom.btnEvent(undefined, PAGE.battle);
  },
  addExplosions({ battle }) {
    for (const monster of battle.wave.monstersJs) monster.addBuff({ type: 'explosion', per: 0.4, range: 200 });
  },
};

/** The stages have maps of different sizes. */
test.each([0, 14, 58, 398, 1099, 2999, 14998])('random play from stage %s', (stage) => {
  const play = begin(stage);
  const done: string[] = [];
  for (let turn = 0; turn < 150; turn++) {
    const act = play.any(Object.keys(ACTS));
    play.world.Main.hidePop();
    const speed = play.any([1, 3, 20]);
    play.world.game.doubleSpeed = speed - 1;
    done.push(`${act} x${speed}`);
    try {
      ACTS[act]!(play);
      expectConsistent(play);
      watch(play, play.any([1, 10, 80, 400 / speed]));
      expectConsistent(play);
    } catch (error) {
      throw new Error(`${(error as Error).message} after ${done.slice(-12).join(', ')}`, { cause: error });
    }
  }
});
