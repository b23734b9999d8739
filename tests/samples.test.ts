import { expect, it } from 'vitest';
import { dialogs } from '../samples/dialogs.ts';
import { PLAYER, savedPlayer } from '../samples/player.ts';
import { openSample, type Samples } from '../samples/sample.ts';
import { store } from '../samples/store.ts';
import { Label } from '../src/engine/label.ts';
import type { Node } from '../src/engine/node.ts';
import { startGame } from './startGame.ts';

const ALL: Samples = { ...dialogs, ...store };

const textsIn = (node: Node): string[] => [
  ...(node instanceof Label ? [node.text] : []),
  ...node.children.filter(({ active }) => active).flatMap(textsIn),
];

it.each(Object.entries(ALL))('%s stands, and every text says something', (_, sample) => {
  const storage = new Map(savedPlayer(PLAYER, sample.save));
  const game = startGame({ storage, settings: { payGame: Boolean(sample.pays), cantPay: !sample.pays } });
  game.seconds(2);
  game.seconds(openSample(sample, game.tap) + 1);
  if (sample.open) expect(game.game[sample.open[0]]?.live).toBe(true);
  expect(textsIn(game.stage.root).filter((text) => /undefined|NaN/.test(text))).toEqual([]);
});
