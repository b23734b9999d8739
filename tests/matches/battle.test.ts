import { expect, it, test, vi } from 'vitest';
import { createRandom } from '../../src/battle/core/random.ts';
import { decodeNum } from '../../src/core/encoding.ts';
import type { Node, Point } from '../../src/engine/node.ts';
import type { Sprite } from '../../src/engine/sprite.ts';
import type { MatchField } from '../../src/matches/battle/matchField.ts';
import type { Cell } from '../../src/matches/core/cell.ts';
import { Computer } from '../../src/matches/core/computer.ts';
import { digest } from '../../src/matches/core/digest.ts';
import type { MatchRecord } from '../../src/matches/core/entry.ts';
import { FrameBuilder } from '../../src/matches/core/frame.ts';
import { Match } from '../../src/matches/core/match.ts';
import { Monster, monsterData } from '../../src/matches/core/monster.ts';
import { ComputerReferee } from '../../src/matches/play/computerReferee.ts';
import { playerProfile } from '../../src/matches/play/myEntry.ts';
import type { MatchListener, Referee } from '../../src/matches/play/referee.ts';
import type { Button } from '../../src/ui/button.ts';
import { FlyingNumbers } from '../../src/ui/flyingNumbers.ts';
import type { PieceView } from '../../src/ui/pieceView.ts';
import { startGame } from '../startGame.ts';

type Game = ReturnType<typeof startGame>;

function begin(): Game {
  const game = startGame({ save: { userData: { bestStage: 260, stage: 260 } } });
  game.seconds(1.5);
  return game;
}

const nothing = () => {};
const silentListener: MatchListener = {
  bansChanged: nothing,
  countdown: nothing,
  battleStarts: nothing,
  frameArrived: nothing,
  ended: nothing,
  cancelled: nothing,
};

/** Starts a match against the computer, up to the moment at which the battle screen opens. */
function meetComputer(world: Game): [MatchRecord, ComputerReferee] {
  const referee = new ComputerReferee(playerProfile());
  let record: MatchRecord | undefined;
  referee.listener = {
    ...silentListener,
    battleStarts(it) {
      record = it;
    },
  };
  referee.banScreenReady();
  referee.confirmBans();
  while (!record) world.frames(30);
  return [record, referee];
}

/** Creates a referee that does nothing by itself: the test sends the frames to its listener. */
const manualReferee = ({ player1, player2 }: MatchRecord): Referee => ({
  me: 2,
  players: [player1, player2],
  listener: silentListener,
  banScreenReady: nothing,
  toggleBan: nothing,
  confirmBans: nothing,
  battleReady: nothing,
  send: nothing,
  tick: nothing,
  reportLoss: nothing,
  leave: nothing,
});

const find = <N extends Node>(window: Node | undefined, name: string) => window!.find(name) as N;
const ownField = ({ game }: Game) => find<MatchField>(find(game.zhandou, 'meField'), 'matchField');
const played = ({ PlayerInfo }: Game) =>
  decodeNum(String((PlayerInfo.userData.pvpData.activity.playNum as { 1: string })[1]));

function drag({ stage, frames }: Game, from: Point, to: Point): void {
  stage.touches.start(0, from.x, from.y);
  frames(1);
  stage.touches.move(0, (from.x + to.x) / 2, (from.y + to.y) / 2);
  frames(1);
  stage.touches.move(0, to.x, to.y);
  stage.touches.end(0);
  frames(2);
}

test('a match is played by touch, counted once, and has the same result in the replay', () => {
  const world = begin();
  const { Main, game, monsters, audio, PlayerInfo } = world;
  const [record, referee] = meetComputer(world);
  Main.open('zhandou', record, referee);
  const field = ownField(world);
  const { side } = field;
  const { grid, match } = side;
  const screenOf = ({ px, py }: Cell) => field.toWorld({ x: px, y: py });
  world.seconds(1);
  const waves = monsters.time;
  const dragon = grid.cells.find(({ cannon }) => cannon)!;
  const [goal] = grid.freeCellsNearRoad(1);
  drag(world, screenOf(dragon), screenOf(goal));
  expect([dragon.cannon, goal.cannon?.id, audio.music]).toEqual([undefined, 121, 'pvp']);

  while (!match.loser) {
    const [cell] = grid.freeCellsNearRoad(1);
    if (cell && side.silver >= side.addPrice) {
      drag(world, find(game.zhandou, 'addBtn').toWorld(), screenOf(cell));
    }
    world.seconds(0.3);
  }
  const end = [match.time, match.loser, digest(match)];
  // The thousands of shots share a small number of sprites.
  const pictures = find(field, 'shots').children.length;
  expect([side.cannonsBought > 5, pictures < 150, monsters.time]).toEqual([true, true, waves]);
  world.seconds(2);
  game.pvpEndGame?.close();
  world.seconds(1);
  expect([game.zhandou, played(world), audio.music, monsters.time !== waves]).toEqual([undefined, 1, 'main', true]);

  const [stored] = PlayerInfo.loadUserData('pvpRecord', false)!.list;
  Main.open('zhandou', stored);
  world.seconds(0.5);
  const again = ownField(world).side.match;
  find<Node & { items: Button[] }>(game.zhandou, 'recordSpeeds').items[5].tapped();
  world.seconds(end[0]! / 8 / 60 + 1);
  expect([again.time, again.loser, digest(again)]).toEqual(end);
  world.tap(find(game.zhandou, 'surrender'));
  world.seconds(1);
  expect([game.zhandou, played(world), audio.music]).toEqual([undefined, 1, 'main']);
});

test('a cannon looks around while idle, can return to its cell, and its damage is shown as a whole number', () => {
  const world = begin();
  world.Main.open('zhandou', ...meetComputer(world));
  const field = ownField(world);
  const { side } = field;
  const [{ cell }] = side.grid.cannons();
  const turret = () => (find(field, 'pieces').children[0] as PieceView).turret.angle;
  world.seconds(2);
  const before = turret();
  world.seconds(1);
  expect([before, Math.abs(turret()) > 5]).toEqual([0, true]);

  const { x, y } = field.toWorld({ x: cell.px, y: cell.py });
  world.stage.touches.start(0, x, y);
  world.frames(1);
  world.stage.touches.move(0, x + 15, y);
  world.frames(3);
  const { active, tint } = find<Sprite>(field, 'put');
  expect([cell.cannon!.dragged, active, tint]).toEqual([true, true, 0x00ff00]);
  world.stage.touches.end(0);

  const show = vi.spyOn(FlyingNumbers.prototype, 'show');
  new Monster(side, monsterData(side, false), 1).hit({ damage: 7.2, kind: 'light' });
  expect(show.mock.lastCall![0]).toBe('7');
});

test('a game that was in the background for ten seconds catches up silently and continues', () => {
  const world = begin();
  const [record] = meetComputer(world);
  const reference = new Match(structuredClone(record));
  const inputs = new FrameBuilder();
  const random = createRandom(4);
  const computers = reference.sides.map(
    (side) => new Computer(side, random, (input) => inputs.add(side.player, input)),
  );
  const referee = manualReferee(record);
  world.Main.open('zhandou', record, referee);
  const { match } = ownField(world).side;
  const send = (frames: number) => {
    for (let i = 0; i < frames; i++) {
      const frame = inputs.build(i % 51);
      reference.apply(frame);
      referee.listener.frameArrived(frame);
      for (const computer of computers) computer.step();
    }
  };
  const soundsPlayed = () => Object.values(world.audio.effects).reduce((sum, count) => sum + count, 0);
  for (let i = 0; i < 1200; i++) {
    send(1);
    world.frames(1);
  }
  const before = soundsPlayed();
  send(600);
  world.frames(1);
  expect([match.time, digest(match), soundsPlayed() - before < 5]).toEqual([1800, digest(reference), true]);
  for (let i = 0; i < 300; i++) {
    send(1);
    world.frames(1);
  }
  expect([digest(match), soundsPlayed() - before > 20]).toEqual([digest(reference), true]);
});

it('all hints of a first match appear, even if frames arrive in groups', () => {
  const world = begin();
  const [record] = meetComputer(world);
  const referee = manualReferee(record);
  world.Main.open('zhandou', record, referee);
  const inputs = new FrameBuilder();
  while (ownField(world).side.match.time < 1600) {
    for (let i = 0; i < 7; i++) referee.listener.frameArrived(inputs.build(0));
    world.frames(1);
  }
  const hints = ['拖到道路旁边', '也可以拖动', '击败怪物获得银币', '升级右侧的科技'];
  expect(hints.filter((hint) => world.tips.some((tip) => tip.includes(hint)))).toEqual(hints);
});

it('a match can be surrendered after 30 seconds, and does not count if it is cancelled', () => {
  const world = begin();
  const { Main, game } = world;
  Main.open('zhandou', ...meetComputer(world));
  const surrender = find(game.zhandou, 'surrender');
  world.seconds(29);
  expect(surrender.active).toBe(false);
  world.seconds(2);
  world.tap(surrender);
  world.seconds(1);
  world.tap(find(game.yesOrNo, 'yes'));
  world.seconds(2);
  game.pvpEndGame?.close();
  world.seconds(1);
  expect([game.zhandou, played(world)]).toEqual([undefined, 1]);

  const [record, referee] = meetComputer(world);
  Main.open('zhandou', record, referee);
  world.seconds(2);
  referee.listener.cancelled('对方已离开');
  world.seconds(1);
  expect([game.zhandou, played(world)]).toEqual([undefined, 1]);
});

test('the back button asks about surrendering, closes that question again, and works as usual after the match', () => {
  const world = begin();
  const { Main, game, host } = world;
  Main.open('zhandou', ...meetComputer(world));
  world.seconds(1);
  for (const asks of [true, false, true]) {
    host.back!();
    world.seconds(1);
    expect([game.yesOrNo !== undefined, played(world)]).toEqual([asks, 0]);
  }
  world.tap(find(game.yesOrNo, 'yes'));
  world.seconds(2);
  expect([game.yesOrNo, played(world)]).toEqual([undefined, 1]);
  game.pvpEndGame!.close();
  world.seconds(1);
  expect([game.zhandou, host.back]).toEqual([undefined, undefined]);
});

it('an invalid replay does not open, and one with a damaged frame closes', () => {
  const world = begin();
  const { Main, game } = world;
  const [record] = meetComputer(world);
  const packs = [{ data: 1 }, { data: 2 }, { data: null }, { data: 3 }] as MatchRecord['packs'];
  const stored: unknown[] = [{}, record, { ...record, packs, player2: undefined }, { ...record, packs, boxConfig: {} }];
  for (const it of stored) {
    Main.open('zhandou', it as MatchRecord);
    expect(game.zhandou).toBe(undefined);
  }
  vi.spyOn(console, 'warn').mockImplementationOnce(nothing);
  Main.open('zhandou', { ...record, packs });
  expect(game.zhandou).toBeDefined();
  world.seconds(1);
  expect(game.zhandou).toBe(undefined);
});
