import type { Node } from '../engine/node.ts';
import { group, label, own, sprite } from '../engine/tree.ts';
import { tween } from '../engine/tween.ts';
import { GameAudio } from '../singletons.ts';
import { Button, MAIN } from './button.ts';
import { dimming } from './dimming.ts';
import { flyToPlaces, offer } from './flyToPlaces.ts';
import { GameWindow } from './gameWindow.ts';
import { PrizeLight } from './prizeLight.ts';
import { TEXT } from './style.ts';

const GAP = 10;
/** Maximum width of the grid. A wider one is scaled down. */
const MOST = 700;
/** Above this height of the grid, the button moves further down. */
const TALL = 500;
/** Distance from the middle of the button to the grid, and from the grid to the ribbon. */
const ABOVE = 104;

/** Returns the size of the grid for a number of things: rows of five, or nearly a square for more than 25. */
export function haulGrid(count: number): [columns: number, rows: number] {
  if (count <= 25) return [Math.min(5, count), Math.ceil(count / 5)];
  let columns = Math.floor(Math.sqrt(count));
  const rows = columns ** 2 < count ? columns + 1 : columns;
  if (columns * rows < count) columns++;
  return [columns, rows];
}

/** Layout of the window: a ribbon, the grid, and the button that takes everything. */
const haulLayout = (title: string) =>
  group(
    'haul',
    {},
    own('', dimming(210)),
    own('light', new PrizeLight()),
    group(
      'head',
      {},
      sprite('', 'ui/ribbon', { width: 520 }),
      label('title', title, TEXT.title, { y: 6 }, { fit: 390 }),
    ),
    group('cells', {}),
    own('takeBtn', new Button('收下', MAIN)),
  );

export type HaulParts = ReturnType<typeof haulLayout>['parts'];

/** Puts the things in their final places. `arrive` makes them fly there. */
function arrangeHaul({ cells, head, light, takeBtn }: HaulParts, things: readonly Node[], size: number): void {
  const [columns, rows] = haulGrid(things.length);
  const step = size + GAP;
  const height = rows * step - GAP;
  things.forEach((thing, index) => {
    cells.add(thing);
    thing.place(((index % columns) - (columns - 1) / 2) * step, ((rows - 1) / 2 - Math.floor(index / columns)) * step);
  });
  cells.scale = Math.min(1, MOST / (columns * step - GAP));
  takeBtn.y = height > TALL ? -380 : -200;
  const half = (height * cells.scale) / 2;
  cells.y = takeBtn.y + ABOVE + half;
  head.y = cells.y + half + ABOVE;
  light.y = cells.y;
}

/**
 * A window for many rewards at once. They fly in one after the other, then the button to close it appears. A tap skips
 * this.
 */
export class RewardsWindow extends GameWindow {
  readonly #parts: HaulParts;
  readonly #things: readonly Node[];

  constructor(title: string, things: readonly Node[], size: number) {
    super('haul');
    const { node, parts } = haulLayout(title);
    this.add(node);
    this.#parts = parts;
    this.#things = things;
    arrangeHaul(parts, things, size);
    parts.takeBtn.active = false;
    parts.takeBtn.tapped = () => this.close();
  }

  protected override enter(done: () => void): void {
    const { cells, head, light, takeBtn } = this.#parts;
    const below = (takeBtn.y - cells.y) / cells.scale;
    head.scale = 0.6;
    tween(head).to(0.2, { scale: 1 }, 'backOut').start();
    GameAudio?.playEff('giftOut');
    this.skipAnimation = flyToPlaces(this.#things, { x: 0, y: below }, () => {
      offer(takeBtn);
      light.celebrate();
      done();
    });
  }

  protected override leave(done: () => void): void {
    tween<Node>(this).to(0.12, { opacity: 0 }).call(done).start();
  }
}
