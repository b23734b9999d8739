/*
 * Checks the idle animation of a cannon that has no target. The test plays the game loop itself:
 * it raises `holdTime`, draws the view and records how far the turret turned and the body
 * stretched.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { Node } from '../../src/engine/node.ts';
import { CellPieceView, type PieceCell } from '../../src/ui/field/cellPieceView.ts';
import type { PieceView } from '../../src/ui/pieceView.ts';
import { startGame } from '../startGame.ts';

// Gives `Math.random` back, so that faked values can't reach another test.
afterEach(() => {
  vi.restoreAllMocks();
});

// The first random number decides between looking around and something rare, and the second
// between a turn and a stretch.
it.each([
  ['usually looks around', [0.8], { turns: 9, grows: 0 }],
  ['sometimes turns all the way', [0.1, 0.3], { turns: 179, grows: 0 }],
  ['sometimes stretches', [0.1, 0.7], { turns: 0, grows: 12 }],
])('a cannon without a target first looks around, then %s', (_, luck, expected) => {
  const { Global } = startGame();
  const cell: PieceCell = {
    ...{ type: 1, lv: 3, id: 103, star: 0, d: undefined, gun: undefined, moving: false },
    ...{ isPao: true, isTalou: false, holdTime: 0, aim: 0 },
  };
  const layer = new Node();
  const view = new CellPieceView(layer);
  view.assignCell(cell, { x: 0, y: 0 }, 1);
  /** Returns the largest turn and stretch within a number of steps. */
  const largestMotion = (steps: number) => {
    let [turns, grows] = [0, 0];
    for (let step = 0; step < steps; step++) {
      cell.holdTime++;
      view.draw();
      const { turret, body } = layer.children[0] as PieceView;
      const angle = Math.abs(turret.angle) % 360;
      // Measures the shorter way back to rest, so 350 degrees count as 10. A full turn therefore
      // peaks near 180, not 360.
      turns = Math.max(turns, Math.min(angle, 360 - angle));
      grows = Math.max(grows, 100 * (body.scaleY - 1));
    }
    return { turns: Math.round(turns), grows: Math.round(grows) };
  };
  expect(largestMotion(Global.toBeHoldTime)).toEqual({ turns: 0, grows: 0 });
  expect(largestMotion(199)).toEqual({ turns: 9, grows: 0 });
  // Faked only now, just before the second movement is picked. The first one looks around whatever
  // the luck.
  const random = vi.spyOn(Math, 'random');
  for (const value of luck) random.mockReturnValueOnce(value);
  expect(largestMotion(200)).toEqual(expected);
  // A target ends the animation at once.
  cell.holdTime = 0;
  view.draw();
  expect((layer.children[0] as PieceView).body.scaleY).toBe(1);
});
