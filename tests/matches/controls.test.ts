/*
 * Drives the battle screen of a match with simulated touches and checks the match state, the tips
 * and the details card. A touch makes the controls queue an input in a FrameBuilder; the next tick
 * builds a frame from the queue, the match applies it, and the events of the match call the
 * controls back, which show the tips. For this reason the touch helpers let some frames pass
 * before a test reads results. Where player 2 has to act, the tests pass a hand-made frame
 * straight to the match.
 */
import { describe, expect, it, test } from 'vitest';
import { eachTick } from '../../src/engine/component.ts';
import type { Node, Point } from '../../src/engine/node.ts';
import { arrangeBattle, battleLayout } from '../../src/matches/battle/battleLayout.ts';
import { Controls } from '../../src/matches/battle/controls.ts';
import { DetailCard } from '../../src/matches/battle/detailCard.ts';
import { FieldTouches } from '../../src/matches/battle/fieldTouches.ts';
import { MatchField } from '../../src/matches/battle/matchField.ts';
import type { Cell } from '../../src/matches/core/cell.ts';
import { noEvents } from '../../src/matches/core/events.ts';
import { FrameBuilder, type Input } from '../../src/matches/core/frame.ts';
import type { Grid } from '../../src/matches/core/grid.ts';
import { Match } from '../../src/matches/core/match.ts';
import type { Popup } from '../../src/ui/popup.ts';
import { startGame } from '../startGame.ts';
import { matchRecord } from './matchRecord.ts';

/**
 * Counted in match steps: at 60 steps a second, 1800 steps are the 30 seconds before which a skill
 * has no effect.
 */
const READY = 1800;

/** Starts a match in which player 1 has these skills, at the first moment at which they can be used. */
function begin({ skill = [12, 4, 24, 27], isReplay = false, withFieldTouches = false, silver = 100 } = {}) {
  const world = startGame({ save: { userData: { bestStage: 260 } } });
  world.seconds(1.5);
  const entry = { lv: 40, skill, bd: [4, 5, 8, 13, 1, 2], zz: '9_0_0_0_0_0' };
  const match = new Match(matchRecord(entry, { lv: 40, skill: [26], bd: [3, 4] }));
  // A bare number is a frame without inputs. The same form comes out of FrameBuilder when nothing
  // is queued.
  for (let i = 0; i < READY; i++) match.apply(7);
  const [me, other] = match.sides;
  me.silver = silver;

  const { node, parts } = battleLayout();
  arrangeBattle(parts, { height: 1334, top: 0, bottom: 0 } as never);
  // The order follows match.sides, because placeOf looks a field up by player number minus one.
  const fields = [
    parts.meField.add(new MatchField(me, parts.mePlate)),
    parts.otherField.add(new MatchField(other, parts.otherPlate)),
  ] as const;
  const inputs = new FrameBuilder();
  const play = (input: Input) => inputs.add(1, input);
  // Without a play function the controls have no way to queue inputs, which is how a watched match
  // is set up.
  const controls = new Controls(parts, match, 1, fields, isReplay ? undefined : play);
  // In this test the fields are above all windows, so only handle touches there when a test needs it.
  const touching = withFieldTouches ? new FieldTouches(fields[0], play, () => true) : undefined;
  // The handlers are attached after the 1800 steps above, so nothing that happens during these
  // steps can add a tip.
  match.events = {
    ...noEvents,
    skillUsed: (...it) => controls.skillUsed(...it),
    skillSilenced: (it) => controls.skillSilenced(it),
    techUpgraded: (...it) => controls.techUpgraded(...it),
    cannonBought: (...it) => controls.cannonBought(...it),
  };
  world.stage.root.add(node);
  // The order matters. FieldTouches goes first, so that an input it adds during its tick still
  // gets into the frame built right after it, and the controls tick last, when the match has
  // already taken its step.
  eachTick(node, () => {
    touching?.tick();
    match.apply(inputs.build(7));
    controls.tick();
  });
  const { frames, stage } = world;
  const { touches } = stage;
  frames(1);

  // Presses, jumps to the goal in one move, holds for ten frames and lets go. The two frames at
  // the end give the input of the drop time to be built into a frame and applied.
  function carry({ x, y }: Point, to: Point): void {
    touches.start(0, x, y);
    frames(1);
    touches.move(0, to.x, to.y);
    frames(10);
    touches.end(0);
    frames(2);
  }
  const drag = (button: Node, to: Point) => carry(button.toWorld(), to);
  // Cells hold their place in the coordinates of their field. The side picks the field, so a cell
  // of the opponent needs the second argument.
  const placeOf = ({ px, py }: Cell, side = me): Point => fields[side.player - 1].toWorld({ x: px, y: py });
  const tap = (button: Node) => {
    world.tap(button);
    world.frames(2);
  };
  return { ...world, game: world.game, match, me, other, parts, controls, tap, carry, drag, placeOf };
}

const road = ({ cells }: Grid) => cells.find(({ ground }) => ground === 'road')!;
/**
 * Finds the first such cell at the moment of the call. Tests keep the cell in a variable before
 * they change the grid, as a later call can give another one.
 */
const free = ({ cells }: Grid) => cells.find((cell) => cell.free)!;
const armed = ({ cells }: Grid) => cells.find(({ cannon }) => cannon)!;

test('a tap upgrades a technology if the player can afford it', () => {
  const { me, other, match, parts, tap, tips, frames } = begin({ silver: 50 });
  const [powder] = parts.meTechs.items;
  tap(powder);
  // A quick second tap is ignored.
  tap(powder);
  // The upgrade costs 20 of the 50 silver. A second one would have shown up as level 2.
  expect([me.techs.level(4), me.silver]).toEqual([1, 30]);
  frames(12);
  // The remaining 30 silver don't pay for level 2, so this tap leads to the second tip in the list
  // below.
  tap(powder);
  me.techs.linked = [4, 1];
  me.silver = 0;
  tap(powder);
  me.silver = 9000;
  // Starting from level 1, nine taps bring technology 4 to level 10 and the tenth gets the tip
  // about the maximum. Technology 1 gains a single level, so the link is used up by one upgrade.
  for (let i = 0; i < 10; i++) {
    tap(powder);
    frames(12);
  }
  expect([me.techs.level(4), me.techs.level(1)]).toEqual([10, 1]);
  // The set drops repeated tips but keeps the order in which they first appeared.
  expect([...new Set(tips)]).toEqual([
    '火药升级成功',
    '无法升级，银币不足',
    '无法合纵升级，银币不足',
    '合纵关联科技升级成功',
    '该科技已满级',
  ]);
  other.silver = 500;
  // An upgrade of technology 4 by the opponent gives no tip, so the last one is still the old one.
  // Technology 3 does give one, because it prolongs the cooldowns of this player.
  match.apply({ s: 7, bdLvUp: { 2: 4 } });
  expect(tips.at(-1)).toBe('该科技已满级');
  match.apply({ s: 7, bdLvUp: { 2: 3 } });
  expect(tips.at(-1)).toBe('对方升级了凝滞，我方技能CD延长');
});

describe('cannons', () => {
  it('can be bought and replaced by dragging', () => {
    const { me, parts, drag, placeOf, tips } = begin({ silver: 5 });
    const { addBtn, changeBtn } = parts;
    const cell = free(me.grid);
    drag(addBtn, placeOf(cell));
    const bought = cell.cannon?.id;
    expect(bought).toBeGreaterThan(100);
    drag(changeBtn, placeOf(cell));
    expect(cell.cannon?.id).not.toBe(bought);
    // The 5 silver cover exactly one purchase and one replacement, so the next drag fails for lack
    // of silver.
    expect([me.cannonsBought, me.cannonsReplaced, me.silver]).toEqual([1, 1, 0]);
    drag(changeBtn, placeOf(cell));
    expect(tips).toEqual(['炮台安装成功！', '炮台切换成功！', '银币不足！']);
  });

  it('move to the targeted cell, and merge with the cannon below the dragged picture', () => {
    const { me, carry, placeOf } = begin({ withFieldTouches: true });
    const dragon = armed(me.grid);
    const { damage } = dragon.cannon!;
    const goal = free(me.grid);
    carry(placeOf(dragon), placeOf(goal));
    expect([dragon.cannon, goal.cannon?.id, goal.cannon?.damage]).toEqual([undefined, 121, damage]);
    // Picks cells whose lower neighbour is free as well, because the finger is released on that
    // neighbour.
    const [one, two] = me.grid.cells.filter((cell) => cell.free && me.grid.columns[cell.x][cell.y + 1]?.free);
    for (const cell of [one, two]) me.grid.placeCannon(cell, { type: 1, lv: 22 });
    // A move goes to the cell under the finger, but a merge takes the cannon under the picture,
    // which floats above the finger. Letting go one row below the second cannon therefore hits it.
    carry(placeOf(one), placeOf(me.grid.columns[two.x][two.y + 1]));
    expect([one.cannon, two.cannon?.turtles]).toEqual([undefined, 1]);
  });

  it('cannot be dropped anywhere else', () => {
    const { me, parts, drag, tap, placeOf, tips } = begin();
    const { addBtn, changeBtn } = parts;
    // A mere tap counts as a drop in a wrong place. Together with the three drags that follow it
    // accounts for the four equal tips.
    tap(addBtn);
    drag(addBtn, placeOf(road(me.grid)));
    drag(addBtn, placeOf(armed(me.grid)));
    drag(changeBtn, placeOf(free(me.grid)));
    const turtle = free(me.grid);
    me.grid.placeCannon(turtle, { type: 1, lv: 22 }, { turtles: 1 });
    drag(changeBtn, placeOf(turtle));
    // Full opacity shows that the button is back to normal after the refused drags.
    expect([me.cannonsBought, me.cannonsReplaced, addBtn.opacity]).toEqual([0, 0, 255]);
    expect(tips).toEqual([...Array(4).fill('需要拖到合适的位置'), '无法对合成过的玄武进行改炮']);
  });
});

describe('skills', () => {
  it('take effect when tapped or dropped, and then have a cooldown', () => {
    const { me, other, parts, tap, drag, placeOf, tips } = begin();
    // The buttons have the order of the skill list, here 12, 4, 24 and 27.
    const [inspire, shackles, trap, tamper] = parts.meSkills.items;
    tap(inspire);
    tap(inspire);
    drag(shackles, placeOf(road(me.grid)));
    drag(trap, placeOf(road(me.grid)));
    const there = armed(other.grid);
    const before = there.cannon!.id;
    drag(tamper, placeOf(there, other));
    expect(there.cannon!.id).not.toBe(before);
    expect(me.skills.slots.map((id) => me.skills.cooldown(id) > 0)).toEqual([true, true, true, true]);
    expect([inspire.isCoolingDown, tips]).toEqual([true, ['我方所有炮台伤害翻倍', '等待技能冷却中', '篡改成功']]);
  });

  it('tell the player where to drop them', () => {
    const { me, other, parts, tap, drag, placeOf, tips } = begin({ skill: [4, 3, 24, 27] });
    const [shackles, misfire, trap, tamper] = parts.meSkills.items;
    tap(shackles);
    drag(misfire, placeOf(free(me.grid)));
    drag(trap, placeOf(free(me.grid)));
    drag(tamper, placeOf(free(other.grid), other));
    // Marks the cannon as being moved by its owner, which protects it from skill 27.
    armed(other.grid).cannon!.dragged = true;
    // Aim lower: the picture floats above the finger, and the opponent's cells are small.
    const { x, y } = placeOf(armed(other.grid), other);
    drag(tamper, { x, y: y - 20 });
    // A refused skill costs nothing: the cooldowns stay at 0.
    expect(me.skills.slots.map((id) => me.skills.cooldown(id))).toEqual([0, 0, 0, 0]);
    expect(tips).toEqual([
      '请拖动到己方战场释放',
      '请拖动到对方战场释放',
      '需要拖到合适的位置',
      '需要拖到对方炮台上',
      '对方正在移动该炮',
    ]);
  });

  it('are blocked while the player is silenced', () => {
    const { me, match, parts, tap, drag, placeOf, tips } = begin();
    const [inspire, shackles] = parts.meSkills.items;
    // Player 2 has skill 26, which silences the opponent. It works at once because begin() has
    // already waited long enough.
    match.apply({ s: 7, skillUse: { 2: { index: 26 } } });
    tap(inspire);
    drag(shackles, placeOf(road(me.grid)));
    expect([me.skills.cooldown(12), me.skills.cooldown(4)]).toEqual([0, 0]);
    expect(tips).toEqual(['沉默状态，无法使用技能', '沉默状态，无法使用技能']);
  });

  it('link two technologies that the player chooses', () => {
    const { me, game, parts, tap, tips, frames } = begin({ skill: [25] });
    tap(parts.meSkills.items[0]);
    frames(60);
    const window = game.hezongSet as Popup;
    const cards = window.find('cards')!.children;
    // Confirming with no card chosen gives the tip and leaves the window open.
    tap(window.find('okBtn')!);
    // The cards stand for technologies 4, 5 and 8, the first entries of bd. The third choice
    // pushes out 5, which leaves 8 and 4.
    for (const index of [0, 1, 2]) tap(cards[index]);
    tap(window.find('okBtn')!);
    frames(60);
    // The third choice becomes the first, and the former first one the second.
    expect([me.techs.linked, game.hezongSet, tips]).toEqual([[8, 4], undefined, ['请选择两个科技']]);
  });
});

test('a long press on a button shows its details and has no other effect', () => {
  const { me, parts, stage, frames, tips, placeOf } = begin();
  const card = parts.flights.children.find((child) => child instanceof DetailCard)!;
  // The details open on the 30th frame of a press, not on the 29th. The finger stays down, so the
  // caller decides whether to lift or to move it.
  const longPress = (button: Node) => {
    const { x, y } = button.toWorld();
    stage.touches.start(0, x, y);
    frames(29);
    expect(card.active).toBe(false);
    frames(1);
    expect(card.active).toBe(true);
  };
  longPress(parts.meTechs.items[0]);
  stage.touches.end(0);
  frames(2);
  expect([card.active, me.techs.level(4), tips]).toEqual([false, 0, []]);
  // The start of a drag closes the details.
  longPress(parts.meSkills.items[1]);
  const { x, y } = placeOf(road(me.grid));
  stage.touches.move(0, x, y);
  expect(card.active).toBe(false);
  stage.touches.end(0);
  frames(2);
  // The drag still counts after the long press: the skill was used on the road.
  expect(me.skills.cooldown(4)).toBeGreaterThan(0);
});

test('a match that is only watched shows details but accepts no moves', () => {
  const { me, parts, tap, drag, placeOf, controls, stage } = begin({ isReplay: true });
  const card = parts.flights.children.find((child) => child instanceof DetailCard)!;
  tap(parts.meTechs.items[0]);
  tap(parts.meSkills.items[0]);
  drag(parts.addBtn, placeOf(free(me.grid)));
  expect([me.techs.level(4), me.skills.cooldown(12), me.cannonsBought]).toEqual([0, 0, 0]);
  // Called directly, since this test runs without FieldTouches.
  controls.cannonTapped(armed(me.grid));
  expect(card.active).toBe(true);
  // The next touch closes the card at once, without a frame in between.
  stage.touches.start(0, 0, 0);
  expect(card.active).toBe(false);
});
