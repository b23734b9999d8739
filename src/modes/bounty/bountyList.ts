import { Node } from '../../engine/node.ts';
import { ScrollList } from '../../engine/scroll.ts';
import { Sprite } from '../../engine/sprite.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { Main } from '../../singletons.ts';
import { lookOf } from '../../ui/gainLook.ts';
import { onTap } from '../../ui/tap.ts';
import { BountyRow, LIST_WIDTH, ROW } from './bountyLayout.ts';
import { type Bounty, secondsLeft, stateOf } from './bountyRules.ts';
import { HOURS, PRIZES } from './bountyTables.ts';

/** Duration of the row animations, in seconds. */
export const MOVE_SECONDS = 0.2;

/** Wrapper around a row. Animations move the row inside it, so that the list can scroll at the same time. */
class AnimatedRow extends Node {
  readonly row = this.add(new BountyRow());
  bounty: Bounty | undefined;
  readonly #flash = this.row.add(new Sprite('ui/card-gold'));

  constructor() {
    super();
    this.#flash.width = ROW.width;
    this.#flash.height = ROW.height;
    this.#flash.active = false;
  }

  show(bounty: Bounty): void {
    const gain = PRIZES[bounty.prize];
    this.bounty = bounty;
    stopTweens(this.row);
    this.row.place(0, 0);
    this.row.opacity = 255;
    this.row.show({
      stars: bounty.stars,
      hours: HOURS[bounty.stars],
      reward: lookOf(gain),
      state: stateOf(bounty),
      secondsLeft: () => secondsLeft(bounty),
    });
    onTap(this.row.reward, () => gain.kind === 'item' && Main.open('itemDetailsNode', gain.id, gain.lv));
  }

  /**
   * Animates a change: a new bounty fades in, others slide in from their previous position. `distance` is the distance
   * to that position.
   */
  animateChange(before: Bounty | undefined, distance: number): void {
    const { stars, prize, end } = this.bounty!;
    const isNew = before?.stars !== stars || before.prize !== prize;
    if (isNew) {
      this.row.opacity = 0;
      tween(this.row).to(MOVE_SECONDS, { opacity: 255 }).start();
    } else if (distance !== 0) {
      this.row.y = distance;
      tween(this.row).to(MOVE_SECONDS, { y: 0 }, 'quadOut').start();
    }
    if (isNew || before.end !== end) this.#playFlash();
  }

  #playFlash(): void {
    stopTweens(this.#flash);
    this.#flash.active = true;
    this.#flash.opacity = 255;
    tween(this.#flash)
      .to(0.4, { opacity: 0 }, 'quadOut')
      .call(() => {
        this.#flash.active = false;
      })
      .start();
  }
}

/**
 * The list of bounties. New and accepted ones flash, claimed ones slide out to the left, and the others close the gap.
 */
export class BountyList extends ScrollList<Bounty, AnimatedRow> {
  readonly #rows: AnimatedRow[];

  constructor(tapped: (bounty: Bounty) => void) {
    const rows: AnimatedRow[] = [];
    super({
      width: LIST_WIDTH,
      height: 0,
      rowHeight: ROW.height,
      gap: ROW.gap,
      make() {
        const animated = new AnimatedRow();
        animated.row.button.tapped = () => tapped(animated.bounty!);
        rows.push(animated);
        return animated;
      },
      fill: (animated, bounty) => animated.show(bounty),
    });
    this.#rows = rows;
  }

  /** Updates the list and animates the differences. */
  show(bounties: readonly Bounty[]): void {
    const { items: oldBounties, offset: oldOffset } = this;
    const indexes = new Map(bounties.map(({ tag }, index) => [tag, index]));
    const removed = this.#visibleRows().filter(({ bounty }) => !indexes.has(bounty!.tag));
    for (const { bounty, y } of removed) this.#slideOut(bounty!, y);
    this.items = bounties;
    // Don't animate the rows when the window opens.
    if (oldBounties.length === 0) return;
    for (const row of this.#visibleRows()) {
      const { tag } = row.bounty!;
      const oldIndex = oldBounties.findIndex((old) => old.tag === tag);
      const distance = (indexes.get(tag)! - oldIndex) * (ROW.height + ROW.gap) + oldOffset - this.offset;
      row.animateChange(oldBounties[oldIndex], distance);
    }
  }

  #visibleRows(): AnimatedRow[] {
    return this.#rows.filter(({ active }) => active);
  }

  #slideOut(bounty: Bounty, y: number): void {
    const copy = this.add(new AnimatedRow());
    copy.y = y;
    copy.show(bounty);
    tween(copy)
      .to(MOVE_SECONDS, { x: -LIST_WIDTH }, 'quadIn')
      .call(() => copy.destroy())
      .start();
  }
}
