/*
 * Plays through the windows in which a player prepares for matches: skills and technologies,
 * exclusive cannons, and the road. begin() starts a game from a prepared save and returns helpers
 * that share the name of the open editor, so open() has to come before the helpers that look into
 * the window. Choices are kept as a draft until leave(true), whereas things made or bought count
 * at once. Results are read from the saved player data and from myEntry(), which supplies the
 * entry for a match.
 */
import { describe, expect, it } from 'vitest';
import { encodeNum, encodeTagNum } from '../../src/core/encoding.ts';
import type { BoxData, Cell, PvpRecord } from '../../src/core/records.ts';
import type { Label } from '../../src/engine/label.ts';
import type { Node, Point } from '../../src/engine/node.ts';
import { sanitizeEntry } from '../../src/matches/core/entry.ts';
import type { LoadoutCell } from '../../src/matches/loadout/loadoutCell.ts';
import { myEntry } from '../../src/matches/play/myEntry.ts';
import type { Settings } from '../../src/settings.ts';
import type { Button } from '../../src/ui/button.ts';
import type { FooterButtons } from '../../src/ui/fullScreenWindow.ts';
import type { NodeGrid } from '../../src/ui/nodeGrid.ts';
import { startGame } from '../startGame.ts';

/** Tests the loadout editors by tapping and dragging. */

type Editor = 'editSkill' | 'editZS' | 'editeMap';

/**
 * What a test can preset. Numbers are given plainly here and encoded by begin().
 */
interface Start {
  pvp?: Partial<PvpRecord>;
  level?: number;
  stones?: number;
  boxData?: Partial<BoxData>;
  settings?: Partial<Settings>;
}

function begin({ pvp, level = 1, stones = 0, boxData = {}, settings }: Start = {}) {
  // A player without stones has no such item, rather than an item with the number 0.
  const items = stones ? [{ id: 1041, num: encodeNum(stones) }] : [];
  // The saved level starts at 0, so level 1 is stored as 0. pvp is spread last and can override
  // the other fields.
  const pvpData = { lv: encodeTagNum('lv', level - 1), guide: 0, ...pvp } as PvpRecord;
  const bag = { items, boxs: [], equips: [], activity: [] };
  const game = startGame({
    save: { userData: { stage: 300, bestStage: 300, pvpData, bag }, boxData },
    settings: { test: false, ...settings },
  });
  game.seconds(1);
  const { Main, PlayerInfo, frames } = game;
  // Changed by open(). The helpers read it at the time of the call, so they follow a change of
  // editor.
  let editor: Editor = 'editSkill';
  // Fails with an error if the editor isn't open.
  const part = <N extends Node>(name: string) => game.game[editor]!.find(name) as N;
  // The 30 frames let the window react before the next tap.
  const press = (node: Node) => {
    game.tap(node);
    frames(30);
  };
  return {
    game,
    part,
    press,
    user: () => PlayerInfo.userData.pvpData,
    text: (name: string) => part<Label>(name).text,
    // kind matters just for editSkill, which has a page for skills and one for technologies.
    open(name: Editor, kind: 'skill' | 'tech' = 'skill') {
      editor = name;
      if (name === 'editSkill') Main.open(name, kind);
      else Main.open(name);
      frames(30);
    },
    // Saves with the main button of the footer or drops the draft with the close button, and
    // checks that the window is really gone.
    leave(keep: boolean) {
      press(keep ? part<FooterButtons>('foot').main : part('closeBtn'));
      expect(game.game[editor]).toBeUndefined();
    },
    /** Taps an entry of the list. */
    choose: (id: number) => press(part('stock').children[0].children[id - 1]),
    slot: (index: number) => part<NodeGrid<LoadoutCell>>('slots').items[index],
    /** Returns the texts of the visible action buttons, with disabled ones in brackets. */
    offers: () =>
      (['mainBtn', 'assistBtn'] as const)
        .map((name) => part<Button>(name))
        .filter(({ active }) => active)
        .map(({ text, enabled }) => (enabled ? text : `(${text})`)),
  };
}

describe('skills and technologies', () => {
  // Fragments per skill: 35 are enough to make skill 1, but 24 are too few for skill 5.
  const pieces = { 1: encodeTagNum('sp', 35), 5: encodeTagNum('sp', 24) };

  it('a skill is made of fragments at once, but only equipped after saving', () => {
    const { open, leave, choose, press, part, offers, user } = begin({
      pvp: { skillSuip: pieces, skill: [3, 4] },
    });
    open('editSkill');
    choose(5);
    expect(offers()).toEqual(['(合成)']);
    choose(1);
    press(part('mainBtn'));
    // The new skill is in the player data before anything is saved, and its used-up fragments have
    // lost their entry.
    expect([user().skillHave, user().skillSuip]).toEqual([[2, 3, 4, 1], { 5: pieces[5] }]);
    // The same button now equips the skill, since the player has it.
    press(part('mainBtn'));
    expect(offers()).toEqual(['卸下']);
    choose(2);
    // The fourth slot doesn't exist in this edition.
    expect(offers()).toEqual(['(技能已满)']);
    // Drops the draft with skill 1 in it. The skill itself stays with the player and can be
    // equipped again below.
    leave(false);
    expect(user().skill).toEqual([3, 4]);

    open('editSkill');
    choose(1);
    press(part('mainBtn'));
    // Remove the skill in the middle: the next one moves up.
    choose(4);
    press(part('mainBtn'));
    leave(true);
    expect([user().skill, myEntry().skill]).toEqual([
      [3, 1],
      [3, 1],
    ]);
  });

  // Level and number of slots.
  it.each([
    [9, 2],
    [10, 3],
    [40, 6],
  ])('at level %i there are slots for %i technologies', (level, count) => {
    const all = [1, 2, 3, 4, 5, 6, 7];
    const { open, leave, choose, press, part, offers, user, slot } = begin({ level, pvp: { bdHave: all } });
    open('editSkill', 'tech');
    // Fills the slots in order. Once they are full the button is disabled, and pressing it changes
    // nothing.
    for (const id of all) {
      choose(id);
      if (id > count) expect(offers()).toEqual(['(科技已满)']);
      press(part('mainBtn'));
    }
    // Remove one technology: the others keep their slots.
    press(slot(0).children.find((child) => child.touch)!);
    leave(true);
    // The saved list has six places, with 0 for an empty or locked one. At level 9, with two
    // slots, it is [0, 2, 0, 0, 0, 0].
    expect(user().bd).toEqual([0, 2, 3, 4, 5, 6].map((id) => (id <= count ? id : 0)));
  });

  it('a technology can help another one from level 50', () => {
    // zz names the helper of each slot in the order of bd, with 0 for none: here 2 helps in the
    // first slot and 5 in the second.
    const pvp = { bdHave: [1, 2, 3, 4, 5], bd: [4, 2, 3, 0, 0, 0], zz: '2_5_0_0_0_0' };
    const { open, leave, choose, press, part, offers, user } = begin({ level: 60, pvp, settings: { payGame: true } });
    open('editSkill', 'tech');
    choose(4);
    expect(offers()).toEqual(['卸下', '助战']);
    press(part('assistBtn'));
    const places = part<NodeGrid<LoadoutCell>>('choices').items;
    // Counts the active cells, because the grid also holds cells that aren't offered.
    expect(places.filter(({ active }) => active)).toHaveLength(2);
    // Technology 4 leaves its slot and becomes a helper, so it can now be equipped or removed.
    press(places[0]);
    expect(offers()).toEqual(['装备', '卸下']);
    // Replace the technology that was in this slot.
    press(part('mainBtn'));
    press(part<NodeGrid<LoadoutCell>>('choices').items[1]);
    choose(2);
    press(part('assistBtn'));
    press(part<NodeGrid<LoadoutCell>>('choices').items[0]);
    leave(true);
    // 4 has taken the slot of 2, and 2 has become the helper in the first place. So zz ends as it
    // began, while bd went from [4, 2, 3] to [0, 4, 3].
    expect([user().bd, user().zz]).toEqual([[0, 4, 3, 0, 0, 0], '2_5_0_0_0_0']);
  });
});

describe('exclusive cannons', () => {
  it('are won and upgraded with stones, and used after saving', () => {
    // 138 stones win the second cannon and 15 raise it once. The 14 left are one too few for
    // another upgrade of that price.
    const { open, leave, press, part, text, game } = begin({ stones: 138 + 15 + 14 });
    const stones = () => game.PlayerInfo.userData.bag.items.find(({ id }) => id === 1041)?.num;
    const cell = (index: number) => part<NodeGrid<Node>>('cells').items[index];
    open('editZS');
    expect([text('name'), text('total')]).toEqual(['青龙·未强化', '当前阵容刷出率：10%']);
    press(cell(1));
    // Without effect, as the cannon isn't won yet. Otherwise the later press of this button would
    // switch it off instead of on.
    press(part('switchBtn'));
    press(part('raiseBtn'));
    press(part('raiseBtn'));
    // The third press finds just 14 stones and changes nothing.
    press(part('raiseBtn'));
    expect([text('name'), stones()]).toEqual(['玄武·强化1级', encodeNum(14)]);
    press(part('switchBtn'));
    expect(text('total')).toBe('当前阵容刷出率：11%');
    leave(false);
    // The second cannon is won and upgraded, but its use wasn't saved, so its place is still 0.
    expect(myEntry().zs).toEqual([1, 0, 0, 0]);

    open('editZS');
    // The first cannon is selected on opening. Switching it off leaves none in use, so a label
    // replaces the percentage.
    press(part('switchBtn'));
    expect([text('total'), part('noNowBoxLb').active]).toEqual(['', true]);
    press(cell(1));
    press(part('switchBtn'));
    leave(true);
    // A place holds 0 for a cannon that isn't used, and otherwise its upgrade level plus one:
    // level 1 gives 2.
    expect([myEntry().zs, game.PlayerInfo.userData.pvpData.zs]).toEqual([
      [0, 2, 0, 0],
      [0, 2, 0, 0],
    ]);
  });

  it('keep their upgrades if the game is closed before saving', () => {
    const { open, press, part, game } = begin({ stones: 20 });
    open('editZS');
    // Switches the cannon off in the draft. This is lost below, while the upgrade for 15 of the 20
    // stones remains.
    press(part('switchBtn'));
    press(part('raiseBtn'));
    // Starts a second game on the same storage while the editor is still open, as if the first had
    // been closed abruptly. From here on myEntry() reads the new game.
    const later = startGame({ storage: game.storage });
    later.seconds(1);
    expect([myEntry().zs, later.PlayerInfo.userData.bag.items]).toEqual([
      [2, 0, 0, 0],
      [{ id: 1041, num: encodeNum(5) }],
    ]);
  });

  it('can be upgraded with up to five stones a day for videos', () => {
    const { open, press, part, game } = begin();
    open('editZS');
    // Tries six times to show that the sixth brings no stone.
    for (let i = 0; i < 6; i++) {
      press(part<FooterButtons>('foot').second);
      game.seconds(3);
      // The window with the gift may be missing, as after the sixth try, hence the optional call.
      game.game.getGiftItem?.close();
      game.seconds(1);
    }
    const { adZssTime, bag } = game.PlayerInfo.userData;
    expect([adZssTime, bag.items]).toEqual([0, [{ id: 1041, num: encodeNum(5) }]]);
  });
});

describe('the road', () => {
  // Two digits make a cell, x first: '42' is column 4, row 2.
  const cells = (text: string): Cell[] => text.split(' ').map(([x, y]) => ({ x: Number(x), y: Number(y) }));

  function edit(start?: Start) {
    const world = begin(start);
    const { game, part } = world;
    const { touches } = game.stage;
    world.open('editeMap');
    // Turns a cell into a point on the screen. The field has 6 by 6 cells around its centre, and
    // rows count downwards while y points up: '42' lies 1.5 cells to the right of the centre and
    // half a cell above it.
    const at = (cell: string): Point => {
      const field = part('mapPlace').children[0];
      const [x, y] = [...cell].map(Number);
      return field.toWorld({ x: ((x - 2.5) * field.width) / 6, y: ((2.5 - y) * field.height) / 6 });
    };
    return {
      ...world,
      /** Drags a crate from the tray or a cell to another cell or off the field. */
      drag(from: string, to: string) {
        const start = from === 'tray' ? part('boxParent').toWorld() : at(from);
        const end = to === 'off' ? { x: 0, y: 600 } : at(to);
        touches.start(1, start.x, start.y);
        game.frames(3);
        touches.move(1, end.x, end.y);
        game.frames(3);
        touches.end(1);
        game.frames(30);
      },
      saved: () => game.PlayerInfo.boxData,
    };
  }

  it('leads around the crates, and no crate can block it', () => {
    const { drag, leave, saved } = edit();
    drag('tray', '44');
    drag('11', 'off');
    // The only way out, another crate, a stone, and the end.
    for (const refused of ['01', '12', '10', '55']) drag('13', refused);
    // The crate still in '13' at the end shows that the refused drags put it back.
    drag('12', '02');
    leave(true);
    // Crates are saved row by row, and from left to right within a row.
    expect(saved().pvpBoxs).toEqual(cells('02 42 13 43 44').sort((a, b) => a.y - b.y || a.x - b.x));
    expect(myEntry().map.path).toEqual(saved().pvpPath);
    // An invalid road would be replaced by a built-in one, so an unchanged path proves that a
    // match accepts what the editor saves.
    expect(sanitizeEntry({ map: { path: saved().pvpPath } }).map.path).toEqual(saved().pvpPath);
  });

  it('only changes after saving, and can be reset to the default', () => {
    const boxData = { pvpPath: { road1: cells('01 02 12 22 23 24 34 44 54 55') }, pvpBoxs: cells('11 13 99') };
    const { drag, leave, saved, open, press, part } = edit({ boxData });
    drag('11', '33');
    leave(false);
    // The drag to '33' was a draft, so the save still has the old road and crates.
    expect(saved()).toMatchObject(boxData);
    open('editeMap');
    // The second button of the footer restores the default. This, too, has to be saved.
    press(part<FooterButtons>('foot').second);
    leave(true);
    expect(saved().pvpPath).toEqual({ road1: cells('01 02 03 04 14 24 34 33 32 31 41 51 52 53 54 55') });
    expect(saved().pvpBoxs).toHaveLength(6);
  });
});
