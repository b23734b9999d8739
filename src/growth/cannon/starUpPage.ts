import { itemCount } from '../../core/bag.ts';
import { isGod } from '../../core/cannonKinds.ts';
import { getPaoTypeIndex, getStarType } from '../../core/cannonRules.ts';
import type { StarCannonRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import type { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { tween } from '../../engine/tween.ts';
import { Main } from '../../singletons.ts';
import { maxLevelOf } from './levels.ts';
import type { MaterialSlot } from './materialSlot.ts';
import type { StarCannonPage, StarCannonScreen } from './starCannonScreen.ts';
import { cannonWith, type StarCannon, starCannons } from './starCannons.ts';
import { gainStar, MAX_STARS, type MaterialRequirement, materialsFor, meets, scrollsFor } from './stars.ts';
import { starUpLayout } from './starUpLayout.ts';

type StarUpParts = ReturnType<typeof starUpLayout>['parts'];

/** Distance between the material slots. */
const STEP = 200;
/** Flight time of the new star, in seconds. */
const FLIGHT = 0.5;
/** Time in seconds for which the button ignores taps after an upgrade. */
const COOLDOWN = 1;

/** What each star unlocks besides damage and levels. Some of it is only announced so far. */
const UNLOCKS: Readonly<Record<number, string>> = {
  5: '解锁镶嵌',
  6: '主技能提升',
  7: '主技能提升',
  8: '主技能提升',
  9: '解锁法球',
  10: '解锁附魔（即将开放）',
  11: '解锁共鸣（即将开放）',
  12: '解锁领域（即将开放）',
  13: '解锁神谕（即将开放）',
};

/** Returns what the next star brings. */
function gainText({ lv, star }: StarCannon): string {
  const maxLevel = maxLevelOf(lv, star + 1);
  const increase = maxLevel - maxLevelOf(lv, star);
  const gains = [
    `等级上限：${maxLevel === Infinity ? '无上限' : `${maxLevel}（+${increase}）`}`,
    `伤害x${isGod(lv) ? 2.4 : 2.2}倍`,
    UNLOCKS[star + 1],
  ];
  return gains.filter(Boolean).join('   ');
}

/** Shows the current and the next star count, and what the next star brings. */
function showGain({ now, next, gain }: StarUpParts, cannon: StarCannon): void {
  now.show(cannon.star);
  next.show(Math.min(MAX_STARS, cannon.star + 1));
  gain.text = gainText(cannon);
}

/** Shows the price in scrolls, if there is one. Returns whether the player has enough scrolls. */
function showScrolls({ scrolls }: StarUpParts, star: number): boolean {
  const price = scrollsFor(star);
  const owned = itemCount(ITEM.scroll);
  const hasEnough = owned >= price;
  scrolls.active = price > 0;
  scrolls.show(owned, price, hasEnough);
  return hasEnough;
}

/** Shows in a slot which cannons it accepts. */
function showRequirement(
  { cell }: MaterialSlot,
  { accepts, star }: MaterialRequirement,
  { type, lv }: StarCannon,
): void {
  if (accepts === 'same') cell.show({ type, lv, star });
  else cell.showAny(star, accepts === 'class' ? `ui/type-${getPaoTypeIndex(type, lv)}` : undefined);
}

/** Plays the new star's flight from the card to the star row at the top. */
function flyStar({ parts }: StarCannonScreen, from: { x: number; y: number }, star: number): void {
  const layer = parts.popupNode;
  const flying = layer.add(new Sprite(`ui/star-${getStarType(star).type}`));
  const start = layer.fromWorld(from);
  const { x, y } = layer.fromWorld(parts.stars.toWorld());
  flying.place(start.x, start.y);
  flying.scale = 1.4;
  tween(flying)
    .to(FLIGHT, { x, y, angle: 360, scale: 1.8 }, 'quadIn')
    .to(0.15, { scale: 3, opacity: 0 }, 'quadOut')
    .call(() => flying.destroy())
    .start();
}

/** The star tab, where the player gives up other star cannons for the next star. */
class StarUpPage implements StarCannonPage {
  readonly node: Node;
  readonly #screen: StarCannonScreen;
  readonly #parts: StarUpParts;
  readonly #slots: readonly MaterialSlot[];
  /** Selected materials for each requirement. They are reset when the cannon gains a star. */
  #selected: StarCannonRecord[][] = [];
  #shownStar = 0;

  constructor(screen: StarCannonScreen) {
    const { node, parts } = starUpLayout();
    this.node = node;
    this.#screen = screen;
    this.#parts = parts;
    this.#slots = [parts.material0, parts.material1, parts.material2];
    parts.starUp.tapped = () => this.#buyStar();
  }

  update(cannon: StarCannon): void {
    const { star } = cannon;
    const requirements = materialsFor(cannon);
    const all = starCannons();
    if (star !== this.#shownStar) this.#selected = requirements.map(() => []);
    this.#shownStar = star;
    showGain(this.#parts, cannon);
    this.#arrangeSlots(requirements.length);
    for (const [index, requirement] of requirements.entries()) this.#updateSlot(index, requirement, cannon, all);
    const hasScrolls = showScrolls(this.#parts, star);
    const ready = hasScrolls && requirements.every(({ count }, index) => this.#selected[index].length === count);
    this.#parts.starUp.redDot = ready;
    // Only grey, not disabled: a tap still shows what is missing.
    this.#parts.starUp.colour = ready ? 'green' : 'grey';
  }

  /** Shows as many slots as there are requirements, centred. */
  #arrangeSlots(count: number): void {
    this.#slots.forEach((slot, index) => {
      slot.active = index < count;
      slot.x = STEP * (index - (count - 1) / 2);
    });
  }

  /**
   * Updates the slot of a requirement. A tap on it offers all cannons that meet the requirement and aren't selected for
   * another one.
   */
  #updateSlot(index: number, requirement: MaterialRequirement, cannon: StarCannon, all: readonly StarCannon[]): void {
    const { count } = requirement;
    const slot = this.#slots[index];
    const matching = all.filter((other) => meets(requirement, cannon, other));
    // Drop selected cannons that the player no longer owns.
    this.#selected[index] = this.#selected[index].filter((detail) => matching.some(({ d }) => d === detail));
    const selectedElsewhere = this.#selected.filter((_, other) => other !== index).flat();
    const available = matching.filter(({ d }) => !selectedElsewhere.includes(d));
    showRequirement(slot, requirement, cannon);
    slot.count(this.#selected[index].length, count, available.length >= count);
    slot.tapped = () =>
      Main.open('starMaterials', {
        cannons: available,
        count,
        chosen: this.#selected[index],
        choose: (picked) => this.#select(index, picked),
      });
  }

  #select(index: number, picked: readonly StarCannonRecord[]): void {
    this.#selected[index] = [...picked];
    const cannon = cannonWith(this.#screen.detail);
    if (cannon) this.update(cannon);
  }

  #buyStar(): void {
    const { next, starUp } = this.#parts;
    const from = next.toWorld();
    const refundText = gainStar(this.#screen.detail, this.#selected);
    if (refundText === false) return;
    // Prevent an accidental double tap from buying the star after this one.
    starUp.ignoreTapsFor(COOLDOWN);
    const star = this.#shownStar + 1;
    this.#screen.playUpgradeEffect();
    flyStar(this.#screen, from, star);
    const isMax = star >= MAX_STARS;
    tip([isMax ? '升星成功，星级已达上限' : '升星成功', refundText].filter(Boolean).join('，'));
    if (isMax) this.#screen.openPage('level');
  }
}

export function starUpPage(screen: StarCannonScreen): StarCannonPage {
  return new StarUpPage(screen);
}
