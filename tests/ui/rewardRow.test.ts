/*
 * Builds a row with two gifts, progress and a disabled button, then finds its parts by class in
 * the flattened node tree and compares their world-space edges.
 */
import { expect, it } from 'vitest';
import type { Node } from '../../src/engine/node.ts';
import { ItemCell } from '../../src/ui/itemCell.ts';
import { ProgressBar } from '../../src/ui/progress.ts';
import { RewardRow } from '../../src/ui/rewardRow.ts';

const nodesIn = (node: Node): Node[] => [node, ...node.children.flatMap(nodesIn)];

it('two gifts beside a progress bar overlap neither the bar nor the button', () => {
  const row = new RewardRow('popup');
  const reward = { picture: 'icon/gold', count: 'x5' };
  row.show({ title: '', progress: [1, 2], gifts: [reward, reward], state: 'disabled', text: '领取' });
  const [first, second] = nodesIn(row).filter((part) => part instanceof ItemCell);
  // Local x counts from the part's centre, so a width of 80 gives -40 for the left edge and 40 for
  // the right.
  const edge = (part: Node, side: -1 | 1) => part.toWorld({ x: (side * part.width) / 2, y: 0 }).x;
  const bar = nodesIn(row).find((part) => part instanceof ProgressBar)!;
  expect(edge(first, -1)).toBeGreaterThan(edge(bar, 1));
  expect(edge(second, 1)).toBeLessThan(edge(row.button, -1));
});
