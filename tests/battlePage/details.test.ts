/*
 * Opens the card in games with chosen pieces, either directly through showPaoDetails or with
 * simulated touches, and reads its labels back as plain text. The first tests compare these texts
 * for different kinds of pieces, and for the same cannon in the grid and on the field. The others
 * check what closes the card: a change to its piece, a touch anywhere, or turning the page.
 */
import { describe, expect, it } from 'vitest';
import type { GridView } from '../../src/battlePage/grid/gridView.ts';
import { encodeNum } from '../../src/core/encoding.ts';
import type { BoxData, GridRecord, PieceDetail } from '../../src/core/records.ts';
import { BOARD_TEXT } from '../../src/data/mergeGrid.ts';
import type { Label } from '../../src/engine/label.ts';
import type { Node } from '../../src/engine/node.ts';
import type { LabelledValue } from '../../src/ui/labelledValue.ts';
import { startGame } from '../startGame.ts';

/** Tests of the card that describes a tapped piece. */

const star = (stars: number, talent = 0, eq?: string): PieceDetail => ({
  i: 1,
  l: encodeNum(20),
  star: encodeNum(stars),
  ...(talent && { tf: encodeNum(talent) }),
  ...(eq && { eq }),
});

/**
 * The lists given by a test replace the empty ones, so the game holds only the pieces that the
 * test names.
 */
function begin(boxData: Partial<BoxData>, bestStage = 60) {
  const game = startGame({
    save: {
      userData: { stage: bestStage, bestStage },
      boxData: { mapBox: [], haveBoxType1: [], haveBoxType2: [], haveBoxType3: [], ...boxData },
      researchData: { research1: [{ id: 101, lv: encodeNum(0) }] },
    },
  });
  game.seconds(2);
  // Searches again on each call, because the card comes and goes during a test. The result is
  // undefined while no card is open.
  const card = (): Node | undefined => game.game.node.parent!.children.find(({ name }) => name === 'details');
  const texts = () => {
    // Needs an open card and throws without one, so tests check card itself when they expect it to
    // be closed.
    const find = <N extends Node>(name: string) => card()!.find(name) as N;
    const attributes = ['damage', 'interval', 'range', 'critRate', 'critical'].map(
      (name) => find<LabelledValue>(name).text,
    );
    // Removes the markup tags, so that expectations contain only the words a player reads.
    const plain = (text: string) => text.replace(/<[^>]+>/g, '');
    // Empty attribute labels are dropped, which leaves a tower with a single entry. The skill text
    // comes from the tower's own label when the usual one is empty.
    return {
      title: [find<Label>('name').text, find<Label>('lv').text],
      attributes: attributes.filter(Boolean),
      skill: plain(find<Label>('skill').text || find<Label>('towerSkill').text).split('\n'),
    };
  };
  return {
    ...game,
    game,
    card,
    texts,
    show: (piece: GridRecord & { type: 1 | 2 | 3 }) => game.game.showPaoDetails(piece),
  };
}

describe('the card of a piece', () => {
  it('describes cannons and towers', () => {
    const { show, texts } = begin({});
    show({ type: 1, lv: 1 });
    expect(texts()).toEqual({
      title: ['格林炮', '等级:1'],
      attributes: ['伤害：13', '间隔：1.4秒', '范围：1.5格', '暴率：5%', '暴伤：150%'],
      skill: ['此炮无技能'],
    });
    // The title shows level 20, which comes from the piece's details, and not the 16 in lv, which
    // selects the kind of cannon.
    show({ type: 1, lv: 16, d: star(5, 0.3) });
    expect(texts()).toMatchObject({
      title: ['巨阙·晕眩', '等级:20'],
      // Critical chance: 10% + 20% for the stars + 15% for the talent. Critical damage: 150% * (1 + 300%).
      attributes: [/^伤害/, '间隔：1.6秒', '范围：2格', '暴率：45%', '暴伤：600%'].map((it) =>
        typeof it === 'string' ? it : expect.stringMatching(it),
      ),
      skill: [
        '【高级重击】攻击5次后，下次攻击必定会击晕目标2秒，并额外造成250%伤害',
        expect.stringMatching(/^【突破后】攻击的目标正在眩晕时，造成500%\/750%\/1000%（6星/),
        '【天赋】暴击率+15%，暴击伤害x300%',
      ],
    });
    // The details are the same as for the cannon before, but the talent value 0.3 now means 0.3%
    // of the monster's current health instead of critical chance and damage.
    show({ type: 2, lv: 31, d: star(5, 0.3) });
    expect(texts().skill).toEqual([
      expect.stringMatching(/^【死亡气息】/),
      expect.stringMatching(/^【突破后】/),
      '【天赋】攻击附带怪物当前血量0.3%伤害',
    ]);
    // The factor 1.5 is shown as an increase of 50%, the share 0.012 as 1.2%, and n as the score
    // in the title.
    show({ type: 3, lv: 1, d: { t: 4, z: [7, 1.5], f: [[0, 0.012]], n: 5200 } });
    expect(texts()).toEqual({
      title: ['光塔 I阶', '评分5200'],
      attributes: ['辅助塔，无伤害'],
      skill: ['【主技能·需上场激活】', '光明、神炮攻击增加50%', '', '【副技能·无需上场】', '全体怪物血量削弱1.2%'],
    });
  });

  it('shows the same attributes in the grid as on the field', () => {
    const cannon = { type: 1, lv: 16, d: star(9, 0.8, '5_3_n_2') } as const;
    const { game, show, texts } = begin({ mapBox: [{ ...cannon, x: 2, y: 1 }] });
    // The buffs change after the field was built, so the update must follow before the card of the
    // field's cannon is compared.
    game.Global.talouBuff.cannonDa = 0.4;
    game.Global.stoneBuff.cannonInterval = 0.3;
    game.boxsMap.updateStoneOrResearchBuff();
    // Without x and y the record stands for a piece in the grid. The same record with a position,
    // shown below, stands for the one on the field.
    show(cannon);
    const promised = texts();
    const cell = game.boxsMap.getPaoById(1)!;
    show({ ...cannon, x: 2, y: 1 } as never);
    expect(texts()).toEqual(promised);
    // On the field it shows the current attributes, which the fight may have changed.
    cell.interval *= 2;
    show({ ...cannon, x: 2, y: 1 } as never);
    expect(texts().attributes[1]).not.toBe(promised.attributes[1]);
  });

  // The number is the cell that is tapped. The cells hold levels 5, 5 and 3, and the merge puts
  // its result in cell 0 and empties the place of the second five.
  it.each([
    ['the piece that is used up in a merge', 1, false],
    ['the merged piece', 0, false],
    ['another piece', 2, true],
  ])('closes when its piece changes or disappears: %s', (_, place, stays) => {
    const { game, card, seconds } = begin({ haveBoxType1: [{ lv: 5 }, { lv: 5 }, { lv: 3 }] });
    // Prevents the popup for a new kind of cannon.
    game.game.checkIsNewPao = () => false;
    game.tap((game.composeBoxs.node.find('grid') as GridView).cells[place]);
    seconds(0.5);
    expect(card()).toBeDefined();
    game.composeBoxs.mergePairs();
    seconds(0.5);
    // Proves that the merge took place: three pieces became two. Otherwise a card that stays open
    // would mean nothing.
    expect(game.PlayerInfo.boxData.haveBoxType1).toHaveLength(2);
    expect(card() !== undefined).toBe(stays);
  });

  it('opens with a tap on a piece and closes with the next touch, wherever that is', () => {
    const { game, card, texts, frames } = begin({
      haveBoxType1: [{ lv: 3 }],
      mapBox: [{ type: 1, lv: 4, x: 2, y: 1 }],
    });
    // Sends raw touches to the stage instead of calling a node's handler, so that the game itself
    // decides what lies under the finger.
    const tap = (at: { x: number; y: number }) => {
      game.stage.touches.start(1, at.x, at.y);
      game.stage.touches.end(1);
      frames(20);
    };
    const field = game.boxsMap.getPosByColRow(2, 1);
    tap(field);
    expect(texts().title[0]).toBe('瑞德炮');
    // A tap on the card closes it too, and doesn't reach what is below.
    tap({ x: -100, y: card()!.toWorld().y - 20 });
    expect(card()).toBeUndefined();
    tap(field);
    game.tap(game.game.node.find('menuBtn')!);
    expect(card()).toBeUndefined();
    game.game.leftWindowIn('noMusic', 'turnPage');
    game.tap((game.composeBoxs.node.find('grid') as GridView).cells[0]);
    expect(card()).toBeDefined();
    // An empty gauge answers the tap with a tip instead of starting rainbow time. The tip shows
    // that this touch closes the card and still reaches the gauge, unlike a tap on the card
    // itself.
    game.PlayerInfo.userData.rainbowExp = 0;
    game.tap(game.bottom.node.find('rainbowTimeBg')!);
    expect([card(), game.tips]).toEqual([undefined, [BOARD_TEXT.rainbowNotFull]]);
    tap(field);
    expect(card()).toBeDefined();
    game.bottom.btnEvent(undefined, 4);
    expect(card()).toBeUndefined();
  });
});
