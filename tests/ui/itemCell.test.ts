/*
 * Checks what item and reward cells display for a gain: the pictures of graded crystals and the
 * text of the count.
 */
import { expect, it } from 'vitest';
import { graded } from '../../src/data/gains.ts';
import { frameOf } from '../../src/engine/atlas.ts';
import { Label } from '../../src/engine/label.ts';
import type { Node } from '../../src/engine/node.ts';
import { Sprite } from '../../src/engine/sprite.ts';
import { lookOf } from '../../src/ui/gainLook.ts';
import { ItemCell } from '../../src/ui/itemCell.ts';
import { RewardCell } from '../../src/ui/rewardCell.ts';
import { startGame } from '../startGame.ts';

/**
 * Lists a node's own picture before those of its children, and skips hidden children, so only what
 * the player sees is compared.
 */
const pictures = (node: Node): string[] => [
  ...(node instanceof Sprite && node.picture ? [node.picture] : []),
  ...node.children.filter(({ active }) => active).flatMap(pictures),
];

it('each grade of a crystal has its own look, and the next item shows nothing of it', () => {
  startGame();
  // One cell is reused for all looks, so a part that one item leaves behind would show up in the
  // next.
  const cell = new ItemCell();
  const looks = Array.from({ length: 16 }, (_, grade) => {
    cell.show(lookOf(graded(4102, 1, grade)));
    return pictures(cell);
  });
  expect(new Set(looks.map(String)).size).toBe(16);
  // Keeps the pictures that the atlas lacks, so a failure names them.
  expect(looks.flat().filter((picture) => !frameOf(picture))).toEqual([]);
  cell.show({ picture: 'icon/gold' });
  expect(pictures(cell)).toEqual(['ui/item-0', 'icon/gold']);
});

// A reward cell leaves out a plain count of 1 for a named item, while an item cell shows it. With
// `times` both show it.
it.each([
  [{ count: 5 }, '5', '5'],
  [{ count: 5, times: true }, 'x5', 'x5'],
  [{ count: 1, name: '锤子' }, '1', ''],
  [{ count: 1, name: '锤子', times: true }, 'x1', 'x1'],
])('shows the count of %j as %s on an item cell, and as %s on a reward cell', (reward, onCell, onReward) => {
  startGame();
  const count = new ItemCell(96, reward).children.find((part) => part instanceof Label);
  expect([count?.text, new RewardCell(reward).amount.text]).toEqual([onCell, onReward]);
});
