import { itemCount } from '../../core/bag.ts';
import { isGod } from '../../core/cannonKinds.ts';
import { getPaoTypeIndex, getStarType } from '../../core/cannonRules.ts';
import type { StarCannonRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { Sprite } from '../../engine/sprite.ts';
import { tween } from '../../engine/tween.ts';
import { Main } from '../../singletons.ts';
import { maxLevelOf } from './levels.ts';
import type { StarCannonPage, StarCannonScreen } from './starCannonScreen.ts';
import { cannonWith, type StarCannon, starCannons } from './starCannons.ts';
import { gainStar, MAX_STARS, type MaterialRequirement, materialsFor, meets, scrollsFor } from './stars.ts';
import { starUpLayout } from './starUpLayout.ts';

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

/** Creates the star tab, where the player gives up other star cannons for the next star. */
export function starUpPage(screen: StarCannonScreen): StarCannonPage {
  const { node, parts } = starUpLayout();
  const slots = [parts.material0, parts.material1, parts.material2];
  /** Selected materials for each requirement. They are reset when the cannon gains a star. */
  let selected: StarCannonRecord[][] = [];
  let shownStar = 0;

  /** Updates the slot of a requirement, and the selection of cannons that a tap on it offers. */
  function updateSlot(index: number, requirement: MaterialRequirement, cannon: StarCannon, all: StarCannon[]): void {
    const { accepts, star, count } = requirement;
    const { type, lv } = cannon;
    const slot = slots[index];
    const matching = all.filter((other) => meets(requirement, cannon, other));
    // Drop selected cannons that the player no longer owns.
    selected[index] = selected[index].filter((detail) => matching.some(({ d }) => d === detail));
    const selectedElsewhere = selected.filter((_, other) => other !== index).flat();
    const available = matching.filter(({ d }) => !selectedElsewhere.includes(d));
    if (accepts === 'same') slot.cell.show({ type, lv, star });
    else slot.cell.showAny(star, accepts === 'class' ? `ui/type-${getPaoTypeIndex(type, lv)}` : undefined);
    slot.count(selected[index].length, count, available.length >= count);
    slot.tapped = () =>
      Main.open('starMaterials', {
        cannons: available,
        count,
        chosen: selected[index],
        choose(picked) {
          selected[index] = [...picked];
          const current = cannonWith(screen.detail);
          if (current) update(current);
        },
      });
  }

  function update(cannon: StarCannon): void {
    const { star } = cannon;
    const requirements = materialsFor(cannon);
    const all = starCannons();
    if (star !== shownStar) selected = requirements.map(() => []);
    shownStar = star;
    parts.now.show(star);
    parts.next.show(Math.min(MAX_STARS, star + 1));
    parts.gain.text = gainText(cannon);
    slots.forEach((slot, index) => {
      slot.active = index < requirements.length;
      slot.x = STEP * (index - (requirements.length - 1) / 2);
    });
    for (const [index, requirement] of requirements.entries()) updateSlot(index, requirement, cannon, all);
    const scrolls = scrollsFor(star);
    const owned = itemCount(ITEM.scroll);
    parts.scrolls.active = scrolls > 0;
    parts.scrolls.show(owned, scrolls, owned >= scrolls);
    const ready = owned >= scrolls && requirements.every(({ count }, index) => selected[index].length === count);
    parts.starUp.point = ready;
    // Only grey, not disabled: a tap still shows what is missing.
    parts.starUp.colour = ready ? 'green' : 'grey';
  }

  parts.starUp.tapped = () => {
    const from = parts.next.toWorld();
    const refundText = gainStar(screen.detail, selected);
    if (refundText === false) return;
    // Prevent an accidental double tap from buying the star after this one.
    parts.starUp.ignoreTapsFor(COOLDOWN);
    const star = shownStar + 1;
    screen.playUpgradeEffect();
    flyStar(screen, from, star);
    const isMax = star >= MAX_STARS;
    tip([isMax ? '升星成功，星级已达上限' : '升星成功', refundText].filter(Boolean).join('，'));
    if (isMax) screen.openPage('level');
  };
  return { node, update };
}
