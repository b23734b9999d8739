import { expect, it } from 'vitest';
import { SAMPLES } from '../samples/index.ts';
import { PLAYER, savedPlayer } from '../samples/player.ts';
import { openSample } from '../samples/sample.ts';
import { Label } from '../src/engine/label.ts';
import type { Node } from '../src/engine/node.ts';
import { startGame } from './startGame.ts';

const textsIn = (node: Node): string[] => [
  ...(node instanceof Label ? [node.text] : []),
  ...node.children.filter(({ active }) => active).flatMap(textsIn),
];

it.each(Object.entries(SAMPLES))('the sample %s opens, and its texts contain no undefined or NaN', (_, sample) => {
  const storage = new Map(savedPlayer(PLAYER, sample.save));
  const game = startGame({
    storage,
    now: new Date(sample.on ?? Date.now()).getTime(),
    settings: { payGame: Boolean(sample.pays), cantPay: !sample.pays },
  });
  game.seconds(2);
  game.seconds(openSample(sample, game.tap) + 1);
  if (sample.open) expect(game.Main.covered).toBe(true);
  expect(textsIn(game.stage.root).filter((text) => /undefined|NaN/.test(text))).toEqual([]);
});
