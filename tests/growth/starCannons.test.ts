import { describe, expect, it } from 'vitest';
import { createRandom } from '../../src/battle/core/random.ts';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import { NumMath } from '../../src/core/numMath.ts';
import { allPieces } from '../../src/core/pieces.ts';
import type { BigNum, BoxData, GridRecord, StarCannonRecord, UserData } from '../../src/core/records.ts';
import type { Node } from '../../src/engine/node.ts';
import { buyLevel, goldSpentOn, resetLevel } from '../../src/growth/cannon/levels.ts';
import { orbOf, resetOrb, useBooks } from '../../src/growth/cannon/orbs.ts';
import { cannonWith, type StarCannon, starCannons } from '../../src/growth/cannon/starCannons.ts';
import { canGainStar, gainStar, materialsFor, meets } from '../../src/growth/cannon/stars.ts';
import { choosePedestal, upgradeTalent } from '../../src/growth/cannon/talentAndPedestal.ts';
import { CannonCell } from '../../src/ui/cannonCell.ts';
import type { Tabs } from '../../src/ui/tabs.ts';
import { buttonsIn } from '../buttonsIn.ts';
import { type StartOptions, startGame } from '../startGame.ts';

let serial = 0;
const cannon = (lv: number, star: number, level = 1, more: Partial<StarCannonRecord> = {}): GridRecord => ({
  lv,
  d: { i: ++serial, l: encodeNum(level), star: encodeNum(star), ...more },
});
const detailOf = ({ d }: GridRecord) => d as StarCannonRecord;

const plain = ({ value, unit }: BigNum): number => (unit ? value * 10 ** (3 * unit + 3) : value);

interface Start extends Partial<BoxData> {
  user?: Partial<UserData>;
  scrolls?: number;
  gems?: number;
  books?: readonly number[];
  random?: StartOptions['random'];
}

/** Starts the game without opening a window. `records` are the light cannons in the merge grid. */
function begin({ user, scrolls = 0, gems = 0, books = [], random, ...lists }: Start) {
  const bag = {
    items: [
      { id: 1028, num: encodeNum(scrolls) },
      { id: 1033, num: encodeNum(gems) },
    ],
    boxs: [],
    equips: books.map((count, kind) => ({ id: 4201, lv: `a${kind}`, num: encodeNum(count) })),
    activity: [],
  };
  const userData = { bestStage: 40, NV: 9000, diamond: encodeNum(1000), bag, ...user };
  const boxData = { mapBox: [], haveBoxType1: [], haveBoxType2: [], haveBoxType3: [], ...lists };
  const world = startGame({ random, save: { userData, boxData } });
  world.seconds(1);
  const { Main, Global, PlayerInfo, frames, tap } = world;
  return Object.assign(world, {
    records: PlayerInfo.boxData.haveBoxType1,
    setGold(amount: number) {
      Global.moneyChange(PlayerInfo.userData.money);
      Global.moneyChange(amount, true);
    },
    gold: () => plain(PlayerInfo.userData.money),
    open(record: GridRecord) {
      Main.open(
        'starCannon',
        detailOf(record),
        starCannons().map(({ d }) => d),
      );
      frames(40);
    },
    part: <N extends Node>(name: string) => Main.node.find(name) as N,
    text: (name: string) => (world.game.starCannon!.find(name) as Node & { text: string }).text,
    /** Taps the topmost button with this text. */
    press(text: string) {
      tap(buttonsIn(Main.node).findLast((button) => button.text === text)!);
      frames(60);
    },
  });
}

describe('levels', () => {
  it('cost exactly their price, stop at the maximum, and are fully refunded by a reset', () => {
    const { records, setGold, gold, open, press, text, Main, PlayerInfo } = begin({
      haveBoxType1: [cannon(13, 1, 98)],
    });
    const [record] = records;
    const price = Number(Main.getAttrById(113)!.Gold) * 1.084 ** 97;
    setGold(price * 0.999);
    open(record);
    press('升级');
    expect(text('level')).toBe('等级98');
    setGold(price * 3);
    press('升级');
    expect([text('level'), gold() / price]).toEqual(['等级99', expect.closeTo(2)]);
    press('升级');
    press('升级');
    expect(text('level')).toBe('等级100');
    expect([PlayerInfo.questData.lvUpPao[0], gold() / price]).toEqual([2, expect.closeTo(3 - 1 - 1.084)]);

    setGold(0);
    resetLevel(detailOf(record));
    const paid = (Number(Main.getAttrById(113)!.Gold) * (1.084 ** 99 - 1)) / 0.084;
    expect([decodeNum(detailOf(record).l), gold() / paid]).toEqual([1, expect.closeTo(1)]);
  });

  it('double the damage at level 50, as the page promises', () => {
    const { records, open, text, setGold, boxsMap } = begin({ haveBoxType1: [cannon(14, 1, 49)] });
    const [record] = records;
    const damage = () => plain(boxsMap.getPaoStats({ type: 1, ...record }).damage);
    const before = damage();
    open(record);
    expect(text('milestone')).toBe('达到等级50可提升攻击力100%');
    setGold(1e15);
    expect(buyLevel(detailOf(record))).toBe(true);
    expect(damage() / before).toBeCloseTo(2 * 1.07);
  });

  it('show the damage of the battle, and immediately strengthen a cannon on the field', () => {
    const { open, press, text, boxsMap, setGold, PlayerInfo, seconds } = begin({
      mapBox: [{ type: 1, x: 2, y: 2, ...cannon(13, 2, 60, { eq: '3_3_n_n' }) }],
    });
    const [record] = PlayerInfo.boxData.mapBox;
    const before = boxsMap.getPaoStats(record).damage;
    open(record);
    expect(text('damage')).toBe(NumMath.numToString(before));
    setGold(1e9);
    press('升级');
    seconds(1);
    const after = boxsMap.getPaoStats(record).damage;
    expect(NumMath.divideForPer(after, before)).toBeCloseTo(1.07);
    expect(text('damage')).toBe(NumMath.numToString(after));
  });
});

describe('stars', () => {
  it('consume the selected cannons from field and grid, and refund what was spent on them', () => {
    const upgraded = cannon(13, 6, 5);
    const equalCannon = { type: 1 as const, x: 2, y: 2, ...cannon(13, 5, 3, { eq: '2_n_n_n' }) };
    const { records, open, part, press, tap, frames, boxsMap, PlayerInfo, gold, held, setGold } = begin({
      scrolls: 3,
      haveBoxType1: [upgraded, cannon(14, 5, 1, { fq: '3_4' }), cannon(31, 5)],
      haveBoxType2: [cannon(13, 5)],
      mapBox: [equalCannon],
    });
    setGold(0);
    const [record, , god] = records;
    const spent = goldSpentOn(cannonWith(detailOf(PlayerInfo.boxData.mapBox[0]))!);
    open(record);
    part<Tabs>('tabs').choose(1);
    frames(2);
    press('升星');
    expect(decodeNum(detailOf(record).star)).toBe(6);
    for (const [slot, needsConfirmation] of [
      // The first slot offers the cannon on the field, which needs a confirmation.
      ['material0', true],
      ['material1', false],
    ] as const) {
      tap(part(slot));
      frames(60);
      const cells = part('list')
        .find('content')!
        .children.flatMap((row) => [row, ...row.children]);
      tap(cells.find((cell) => cell instanceof CannonCell)!);
      frames(60);
      if (needsConfirmation) press('确认');
      press('确定');
    }
    press('升星');
    expect(decodeNum(detailOf(record).star)).toBe(7);
    expect([PlayerInfo.boxData.mapBox, records]).toEqual([[], [record, god]]);
    expect(boxsMap.getPaoById(detailOf(equalCannon).i)).toBeUndefined();
    expect(gold() / plain(spent)).toBeCloseTo(1, 1);
    expect([held(1028), held(4101, 'a2'), held(4201, 'a3')]).toEqual([1, 1, 10]);
  });

  it('the material list ends with cannons on the field, and asks before taking valuable ones', () => {
    const talented = { tf: encodeNum(0.2) };
    const { records, open, part, tap, frames, Main } = begin({
      haveBoxType1: [cannon(13, 1), cannon(13, 1, 1, talented), cannon(13, 1, 2)],
      mapBox: [{ type: 1, x: 2, y: 2, ...cannon(13, 1, 1, talented) }],
    });
    open(records[0]);
    part<Tabs>('tabs').choose(1);
    tap(part('material0'));
    frames(60);
    const list = part('list') as unknown as { items: StarCannon[] };
    expect(list.items.map(({ d, strength }) => [d === detailOf(records[1]), strength])).toEqual([
      [true, 1],
      [false, 1],
      [false, 2],
    ]);
    const cells = part('list')
      .find('content')!
      .children.flatMap((row) => [row, ...row.children])
      .filter((cell) => cell instanceof CannonCell);
    const asked: string[] = [];
    Main.open = ((_name: string, { text }: { text: string }) => void asked.push(text)) as typeof Main.open;
    for (const cell of cells) tap(cell);
    expect(asked).toEqual([
      '该炮台升级过天赋\n确认选择作为材料吗？',
      '该炮台为战场炮台\n且升级过天赋\n确认选择作为材料吗？',
    ]);
  });

  it('an accidental double tap does not buy a second star', () => {
    const { records, open, part, press, tap, frames, tips } = begin({ haveBoxType1: [cannon(13, 1), cannon(13, 1)] });
    open(records[0]);
    part<Tabs>('tabs').choose(1);
    tap(part('material0'));
    frames(60);
    const cells = part('list')
      .find('content')!
      .children.flatMap((row) => [row, ...row.children]);
    tap(cells.find((cell) => cell instanceof CannonCell)!);
    press('确定');
    for (let taps = 0; taps < 3; taps++) {
      tap(part('starUp'));
      frames(15);
    }
    expect(tips).toEqual(['升星成功']);
  });

  it('a new star immediately strengthens a cannon on the field', () => {
    const { records, boxsMap, PlayerInfo } = begin({
      haveBoxType1: [cannon(13, 1)],
      mapBox: [{ type: 1, x: 2, y: 2, ...cannon(13, 1) }],
    });
    const [record] = PlayerInfo.boxData.mapBox;
    const { damage, critRate } = boxsMap.getPaoStats(record);
    gainStar(detailOf(record), [[detailOf(records[0])]]);
    const now = boxsMap.getPaoStats(record);
    expect([plain(now.damage) / plain(damage), now.critRate - critRate]).toEqual([
      expect.closeTo(2.2),
      expect.closeTo(0.05),
    ]);
  });

  it.each([
    ['is available with an equal cannon and a scroll', 5, 1, [[13, 5]], true],
    ['needs scrolls', 5, 0, [[13, 5]], false],
    ['needs a separate cannon for each requirement', 6, 9, [[13, 5]], false],
    [
      'is available with a cannon for each requirement',
      6,
      9,
      [
        [13, 5],
        [14, 5],
      ],
      true,
    ],
    [
      'needs star cannons, not gods',
      6,
      9,
      [
        [13, 5],
        [31, 5],
      ],
      false,
    ],
    ['does not exist beyond the maximum', 13, 99, [[13, 13]], false],
  ] as const)('the next one %s', (_, star, scrolls, others, ready) => {
    const { records } = begin({
      scrolls,
      haveBoxType1: [cannon(13, star), ...others.map(([lv, s]) => cannon(lv, s))],
    });
    expect(canGainStar(cannonWith(detailOf(records[0]))!, starCannons())).toBe(ready);
  });
});

it('the details card on the battle page opens the cannon without paging buttons', () => {
  const { records, game, press, part, text, seconds, Main } = begin({
    haveBoxType1: [cannon(14, 3), cannon(13, 5, 7)],
  });
  game.showPaoDetails({ type: 1, ...records[1] });
  seconds(0.5);
  press('前往强化>');
  expect([text('name'), text('level')]).toEqual([Main.getAttrById(113)!.name, '等级7']);
  expect(part('pagingNode').active).toBe(false);
});

it('tabs unlock with the stars, and closing the pedestal page returns to the cannon', () => {
  const { records, open, part, frames, text, tap, press, game, PlayerInfo } = begin({
    haveBoxType1: [cannon(13, 4), cannon(14, 5)],
    gems: 50,
  });
  const [fourStars, fiveStars] = records;
  open(fourStars);
  const tabs = part<Tabs>('tabs');
  for (const tab of [2, 3]) tabs.choose(tab);
  tap(part('pedestal'));
  expect(tabs.chosen).toBe(0);
  tap(part('left'));
  frames(30);
  expect(text('page')).toBe('1/2');
  tabs.choose(2);
  frames(2);
  press('镶嵌');
  expect(decodeNum(detailOf(fiveStars).tf)).toBe(0.2);
  tabs.choose(0);
  frames(2);
  tap(part('pedestal'));
  frames(2);
  tap(part('choicesNode').children[2]);
  press('确认修改');
  expect([detailOf(fiveStars).dz, decodeNum(PlayerInfo.userData.diamond)]).toEqual([1, 900]);
  tap(part('close'));
  frames(30);
  expect(game.starCannon).toBeDefined();
  tap(part('close'));
  frames(30);
  expect(game.starCannon).toBeUndefined();
});

it('upgrades and resets in random order never lose or duplicate anything', () => {
  const random = createRandom(7);
  const any = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)];
  const lists: [GridRecord[], GridRecord[]] = [[], []];
  for (let i = 0; i < 120; i++) lists[i % 2].push(cannon(any([13, 13, 14, 31]), any([1, 1, 2, 5, 5, 5, 6, 9])));
  const { PlayerInfo, setGold, gold, Main, frames, held, boxsMap } = begin({
    haveBoxType1: lists[0],
    haveBoxType2: lists[1],
    mapBox: [{ type: 1, x: 2, y: 2, ...cannon(13, 5) }],
    scrolls: 200,
    gems: 20_000,
    books: Array(12).fill(40),
  });
  const START = 1e9;
  setGold(START);
  const books = () =>
    Array.from({ length: 12 }, (_, kind) => {
      const orbs = starCannons().map(({ d }) => orbOf(d));
      return orbs.reduce(
        (sum, orb) => sum + (orb?.id === kind ? (orb.lv * (orb.lv + 1)) / 2 : 0),
        held(4201, `a${kind}`),
      );
    });
  const totalGold = () => starCannons().reduce((sum, cannon) => sum + plain(goldSpentOn(cannon)), gold());
  /** Selects materials for the next star, as far as the player has them. */
  const pickMaterials = (cannon: StarCannon) => {
    const used = new Set<StarCannonRecord>();
    return materialsFor(cannon).map((requirement) => {
      const found = starCannons().filter((other) => !used.has(other.d) && meets(requirement, cannon, other));
      const chosen = found.slice(0, requirement.count).map(({ d }) => d);
      for (const d of chosen) used.add(d);
      return chosen;
    });
  };
  const stars = { gained: 0, consumed: 0, scrolls: 0 };
  const actions: ((cannon: StarCannon) => unknown)[] = [
    ({ d }) => buyLevel(d),
    ({ d }) => buyLevel(d),
    ({ d, strength }) => strength > 1 && resetLevel(d),
    ({ d }) => useBooks(d, any([0, 1, 2, 7])),
    ({ d }) => useBooks(d, 1),
    ({ d }) => resetOrb(d),
    ({ d }) => upgradeTalent(d),
    ({ d }) => choosePedestal(d, any([undefined, 1, 2])),
    (cannon) => {
      const before = held(1028);
      const chosen = pickMaterials(cannon);
      if (gainStar(cannon.d, chosen) === false) return;
      stars.gained++;
      stars.consumed += chosen.flat().length;
      stars.scrolls += before - held(1028);
      // The materials are gone, so the same upgrade has to fail now.
      expect(gainStar(cannon.d, chosen)).toBe(false);
    },
  ];
  for (let i = 0; i < 1500; i++) {
    any(actions)(any(starCannons()));
    Main.node.find('getGiftItem')?.destroy();
  }
  frames(2);
  expect(stars.gained).toBeGreaterThan(10);
  expect(starCannons()).toHaveLength(121 - stars.consumed);
  expect(new Set(starCannons().map(({ d }) => d.i)).size).toBe(121 - stars.consumed);
  expect(held(1028)).toBe(200 - stars.scrolls);
  expect(books()).toEqual(Array(12).fill(40));
  expect(totalGold() / START).toBeCloseTo(1, 6);
  const { mapBox } = PlayerInfo.boxData;
  expect(mapBox.map((record) => boxsMap.getPaoById(detailOf(record).i)?.d)).toEqual(mapBox.map(({ d }) => d));
  expect(allPieces(PlayerInfo.boxData)).toHaveLength(121 - stars.consumed);
});
