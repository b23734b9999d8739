import type { Node } from '../engine/node.ts';
import { custom, group } from '../engine/tree.ts';
import { tween } from '../engine/tween.ts';
import { GameAudio } from '../singletons.ts';
import { Button, MAIN } from './button.ts';
import { dimming } from './dimming.ts';
import { flyToPlaces, showTakeButton } from './flyToPlaces.ts';
import { GameWindow } from './gameWindow.ts';
import { RewardLight } from './rewardLight.ts';
import { Ribbon } from './ribbon.ts';

const GAP = 10;
/** Maximum width of the grid. A wider one is scaled down. */
const MAX_GRID_WIDTH = 700;
/** Above this height of the grid, the button moves further down. */
const TALL_GRID = 500;
/** Distance from the middle of the button to the grid, and from the grid to the ribbon. */
const BUTTON_DISTANCE = 104;

/** Returns the size of the grid for a number of rewards: rows of five, or nearly a square for more than 25. */
function gridSizeFor(count: number): [columns: number, rows: number] {
  if (count <= 25) return [Math.min(5, count), Math.ceil(count / 5)];
  let columns = Math.floor(Math.sqrt(count));
  const rows = columns ** 2 < count ? columns + 1 : columns;
  if (columns * rows < count) columns++;
  return [columns, rows];
}

const rewardsLayout = (title: string) =>
  group(
    'content',
    {},
    custom('', dimming(210)),
    custom('light', new RewardLight()),
    custom('ribbon', new Ribbon(title, 520)),
    group('cells', {}),
    custom('takeBtn', new Button('收下', MAIN)),
  );

type RewardsParts = ReturnType<typeof rewardsLayout>['parts'];

/** Puts the rewards, which are `size` wide, in their final places, and the other parts around them. */
function arrangeRewards({ cells, ribbon, light, takeBtn }: RewardsParts, rewards: readonly Node[], size: number): void {
  const [columns, rows] = gridSizeFor(rewards.length);
  const step = size + GAP;
  const height = rows * step - GAP;
  rewards.forEach((reward, index) => {
    const [column, row] = [index % columns, Math.floor(index / columns)];
    cells.add(reward).place((column - (columns - 1) / 2) * step, ((rows - 1) / 2 - row) * step);
  });
  cells.scale = Math.min(1, MAX_GRID_WIDTH / (columns * step - GAP));
  takeBtn.y = height > TALL_GRID ? -380 : -200;
  const halfHeight = (height * cells.scale) / 2;
  cells.y = takeBtn.y + BUTTON_DISTANCE + halfHeight;
  ribbon.y = cells.y + halfHeight + BUTTON_DISTANCE;
  light.y = cells.y;
}

/**
 * A window for many rewards at once. They fly in one after the other, then the button to close it appears. A tap skips
 * this.
 */
export class RewardsWindow extends GameWindow {
  readonly #parts: RewardsParts;
  readonly #rewards: readonly Node[];

  constructor(title: string, rewards: readonly Node[], size: number) {
    super('rewards');
    const { node, parts } = rewardsLayout(title);
    this.add(node);
    this.#parts = parts;
    this.#rewards = rewards;
    arrangeRewards(parts, rewards, size);
    parts.takeBtn.active = false;
    parts.takeBtn.tapped = () => this.close();
  }

  protected override enter(done: () => void): void {
    const { cells, ribbon, light, takeBtn } = this.#parts;
    const from = { x: 0, y: (takeBtn.y - cells.y) / cells.scale };
    ribbon.scale = 0.6;
    tween(ribbon).to(0.2, { scale: 1 }, 'backOut').start();
    GameAudio?.playEff('giftOut');
    this.skipAnimation = flyToPlaces(this.#rewards, from, () => {
      showTakeButton(takeBtn);
      light.celebrate();
      done();
    });
  }

  protected override leave(done: () => void): void {
    tween<Node>(this).to(0.12, { opacity: 0 }).call(done).start();
  }
}
