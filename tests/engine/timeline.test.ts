/*
 * Plays a half-second clip tick by tick and checks its pictures, its events and the moment at
 * which it stops. Each test builds a fresh door on its own stage, which the hook ends afterwards.
 */
import { afterEach, expect, it } from 'vitest';
import { Sprite } from '../../src/engine/sprite.ts';
import { Stage } from '../../src/engine/stage.ts';
import { frames, Timeline, track } from '../../src/engine/timeline.ts';

let stage: Stage;
afterEach(() => stage.end());

/** A door that opens in half a second, with a picture each tenth; notes every event with where the door stood. */
function door() {
  stage = new Stage();
  const node = stage.root.add(new Sprite());
  const heard: string[] = [];
  const note = (name: string) => () => heard.push(`${name} ${Math.round(node.angle)}`);
  const timeline = node.addComponent(
    new Timeline({
      length: 0.5,
      tracks: [
        track(node, 'angle', [
          [0, 0],
          [0.5, 90],
        ]),
        frames(node, ['a', 'b', 'c', 'd', 'e'], 10),
      ],
      events: [
        [0, note('shut')],
        [0.25, note('half')],
        [0.5, note('open')],
      ],
    }),
  );
  const ticks = (count: number) => {
    for (let i = 0; i < count; i++) stage.tick();
  };
  return { node, timeline, heard, ticks };
}

// At 60 ticks per second the clip takes 30 ticks, or 15 at double speed. There the time jumps from
// 14/60 to 16/60 s, past the event at 0.25 s, so the event is heard at 16/60 / 0.5 * 90 = 48
// degrees. Backwards, the events come in reverse order.
it.each([
  [1, 30, 'c', ['shut 0', 'half 45', 'open 90'], 'e'],
  [2, 15, 'c', ['shut 0', 'half 48', 'open 90'], 'e'],
  [-1, 30, 'c', ['open 90', 'half 45', 'shut 0'], 'a'],
])('plays a clip at speed %d', (speed, length, middle, events, last) => {
  const { node, timeline, heard, ticks } = door();
  timeline.play({ speed });
  ticks(Math.floor(length / 2));
  expect(node.picture).toBe(middle);
  ticks(Math.ceil(length / 2) - 1);
  expect(timeline.playing).toBe(true);
  ticks(1);
  expect(timeline.playing).toBe(false);
  expect(heard).toEqual(events);
  expect(node.picture).toBe(last);
});

it('tells all events again in every round', () => {
  const { timeline, heard, ticks } = door();
  timeline.play({ loop: true });
  ticks(60);
  // 60 ticks make two rounds. The event at 0 is heard at the start and at both wraps, the one at
  // 0.25 once per round.
  expect(heard.filter((event) => event === 'shut 0')).toHaveLength(3);
  expect(heard.filter((event) => event === 'half 45')).toHaveLength(2);
});
