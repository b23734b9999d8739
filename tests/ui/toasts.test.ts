/*
 * Steps toasts by hand on one shared stage, which is ended after each test. Ticks move the
 * messages, and the world-space heights of their backgrounds are then compared with each other and
 * with an announcement.
 */
import { afterEach, expect, it } from 'vitest';
import { Node } from '../../src/engine/node.ts';
import { Stage } from '../../src/engine/stage.ts';
import { Announcement, Toasts } from '../../src/ui/toasts.ts';

const stage = new Stage();
afterEach(() => stage.end());

it('shows each message once, above newer ones and away from announcements', () => {
  const page = new Node();
  stage.play(page);
  const tips = new Toasts(page);
  const banner = page.add(new Announcement());
  Object.assign(banner, { y: 200, height: 132, active: false });

  const texts = ['合成室已满', '金币不足', '敬请期待', '道具已放入背包'];
  for (const text of [...texts, ...texts]) tips.show(text, { startY: -200, rise: 200, timeScale: 2 });
  const ticks = (count: number) => {
    for (let i = 0; i < count; i++) stage.tick();
  };
  const span = (node: Node) => ({ from: node.toWorld().y - node.height / 2, to: node.toWorld().y + node.height / 2 });
  const shown = () => page.find('tips')!.children.map((tip) => span(tip.find('bg')!));
  const overlaps = (spans: ReturnType<typeof shown>) => {
    const sorted = spans.toSorted((a, b) => a.from - b.from);
    // With spans sorted by lower edge, one is reported if it starts below the end of its
    // predecessor. Touching is allowed: 0 to 10 and 10 to 20 give an empty list.
    return sorted.filter(({ from }, i) => i > 0 && from < sorted[i - 1]!.to);
  };
  ticks(70);
  const highest = () => Math.max(...shown().map(({ to }) => to));
  const before = highest();
  expect([shown().length, overlaps(shown())]).toEqual([4, []]);
  banner.active = true;
  ticks(30);
  expect(overlaps([...shown(), span(banner)])).toEqual([]);
  banner.active = false;
  ticks(30);
  // Precision 0 accepts a difference below 0.5, so the top message must be back at its earlier
  // height.
  expect(highest()).toBeCloseTo(before, 0);
});

it('a message never crosses an announcement, and a message beside an element keeps its place', () => {
  const page = new Node();
  stage.play(page);
  const tips = new Toasts(page);
  const words = page.add(new Announcement());
  Object.assign(words, { y: -20, height: 200 });
  tips.show('时间减半成功！', { startY: -200, rise: 200 });
  tips.show('银币不足！', { startY: 30, rise: 24, width: 220, x: 240 });
  const [tip, aside] = page.find('tips')!.children.map((toast) => toast.find('bg')!);
  for (let tick = 0; tick < 60; tick++) {
    stage.tick();
    expect(Math.abs(tip.toWorld().y - words.y)).toBeGreaterThan((tip.height + words.height) / 2);
  }
  // The rise ends at 30 + 24 = 54, within the announcement's vertical range of -120 to 80, so only
  // its sideways position lets this message stay there.
  expect([aside.toWorld(), aside.width]).toEqual([{ x: 240, y: 54 }, 220]);
});
