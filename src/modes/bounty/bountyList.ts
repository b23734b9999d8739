import { Node } from '../../engine/node.ts';
import { ScrollList } from '../../engine/scroll.ts';
import { Sprite } from '../../engine/sprite.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { Main } from '../../singletons.ts';
import { lookOf } from '../../ui/gainLook.ts';
import { onTap } from '../../ui/tap.ts';
import { HOURS, PRIZES } from './bounties.ts';
import { BountyRow, LIST_WIDTH, ROW } from './bountyLayout.ts';
import { type Bounty, secondsLeft, stateOf } from './bountyRules.ts';

/** Duration of the row animations, in seconds. */
export const MOVE = 0.2;

/** Wrapper around a row. Animations move the row inside it, so that the list can scroll at the same time. */
class Place extends Node {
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
      left: () => secondsLeft(bounty),
    });
    onTap(this.row.reward, () => gain.kind === 'item' && Main.open('itemDetailsNode', gain.id, gain.lv));
  }

  /**
   * Animates a change: a new bounty fades in, others slide in from their previous position. `way` is the distance to
   * that position.
   */
  change(before: Bounty | undefined, way: number): void {
    const { stars, prize, end } = this.bounty!;
    const drawn = before?.stars !== stars || before.prize !== prize;
    if (drawn) {
      this.row.opacity = 0;
      tween(this.row).to(MOVE, { opacity: 255 }).start();
    } else if (way !== 0) {
      this.row.y = way;
      tween(this.row).to(MOVE, { y: 0 }, 'quadOut').start();
    }
    if (drawn || before.end !== end) this.#shine();
  }

  /** Lets the row flash. */
  #shine(): void {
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

/** The list of bounties. New and accepted ones flash, claimed ones leave to the left, and the others close the gap. */
export class BountyList extends ScrollList<Bounty, Place> {
  readonly #places: Place[];

  constructor(tapped: (bounty: Bounty) => void) {
    const places: Place[] = [];
    super({
      width: LIST_WIDTH,
      height: 0,
      rowHeight: ROW.height,
      gap: ROW.gap,
      make() {
        const place = new Place();
        place.row.button.tapped = () => tapped(place.bounty!);
        places.push(place);
        return place;
      },
      fill: (place, bounty) => place.show(bounty),
    });
    this.#places = places;
  }

  /** Updates the list and animates the differences. */
  show(bounties: readonly Bounty[]): void {
    const { items, offset } = this;
    const places = new Map(bounties.map(({ tag }, at) => [tag, at]));
    const leaving = this.#shown().filter(({ bounty }) => !places.has(bounty!.tag));
    for (const { bounty, y } of leaving) this.#leave(bounty!, y);
    this.items = bounties;
    if (items.length === 0) return;
    for (const place of this.#shown()) {
      const { tag } = place.bounty!;
      const before = items.findIndex((old) => old.tag === tag);
      const way = (places.get(tag)! - before) * (ROW.height + ROW.gap) + offset - this.offset;
      place.change(items[before], way);
    }
  }

  #shown(): Place[] {
    return this.#places.filter(({ active }) => active);
  }

  #leave(bounty: Bounty, y: number): void {
    const place = this.add(new Place());
    place.y = y;
    place.show(bounty);
    tween(place)
      .to(MOVE, { x: -LIST_WIDTH }, 'quadIn')
      .call(() => place.destroy())
      .start();
  }
}
