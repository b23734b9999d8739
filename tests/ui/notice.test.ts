/*
 * Checks the ticker that moves messages across the screen: which messages an edition gets, their
 * speed, and what happens when the list is empty.
 */
import { expect, it } from 'vitest';
import type { Label } from '../../src/engine/label.ts';
import { type Message, Notice } from '../../src/ui/notice.ts';
import { startGame } from '../startGame.ts';

/**
 * A message without a type is for both editions.
 */
const MESSAGES: Message[] = [{ msg: 'for all' }, { msg: 'pay edition', type: 0 }, { msg: 'video edition', type: 1 }];

function begin(settings: { cantPay?: boolean; payGame?: boolean } = {}) {
  const world = startGame({ settings });
  world.seconds(1);
  const notice = world.Main.node.add(new Notice());
  // Gives false while the notice is hidden, so a test can tell that from a text.
  const text = () => notice.active && (notice.children[2] as Label).text;
  return Object.assign(world, { notice, text });
}

// Messages of the other edition are skipped, and where nothing can be bought none appear. `forced`
// ignores both rules.
it.each<[object, forced: boolean, texts: (string | false)[]]>([
  [{ cantPay: false, payGame: true }, false, ['for all', 'pay edition', 'for all']],
  [{ cantPay: false }, false, ['for all', 'video edition', 'for all']],
  [{ cantPay: true }, false, [false, false, false]],
  [{ cantPay: true }, true, ['for all', 'pay edition', 'video edition']],
])('shows the messages for this edition in turn: %o, forced %s', (settings, forced, texts) => {
  const { notice, text, seconds } = begin(settings);
  notice.init(MESSAGES, 300, forced);
  const shown = texts.map(() => {
    const current = text();
    // The way is the screen's 750 plus the notice's own width, at 100 per second. Ten more seconds
    // cover the pause before the next message.
    seconds((750 + notice.width) / 100 + 10);
    return current;
  });
  expect(shown).toEqual(texts);
});

it('a message crosses the screen at constant speed, and new messages appear after an empty list', () => {
  const { notice, text, seconds } = begin();
  notice.init([{ msg: 'one' }], 0, true);
  // The position is measured from the centre, so here the notice is just outside the screen. Two
  // seconds later it has moved by 200.
  const edge = (750 + notice.width) / 2;
  expect(notice.x).toBe(edge);
  seconds(2);
  expect(notice.x).toBeCloseTo(edge - 200);
  notice.init([], 0, true);
  expect(text()).toBe(false);
  notice.init([{ msg: 'two' }], 0, true);
  seconds((2 * edge) / 100 + 8.5);
  expect(text()).toBe('two');
});
