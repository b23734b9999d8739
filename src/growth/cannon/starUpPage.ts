import { held } from '../../core/bag.ts';
import { getPaoTypeIndex, getStarType } from '../../core/cannonRules.ts';
import { isGod } from '../../core/kinds.ts';
import type { StarCannonRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { Sprite } from '../../engine/sprite.ts';
import { tween } from '../../engine/tween.ts';
import { Main } from '../../singletons.ts';
import type { StarCannonPage, StarCannonScreen } from './hall.ts';
import { maxLevelOf } from './levels.ts';
import { cannonWith, type StarCannon, starCannons } from './owned.ts';
import { gainStar, isMaterialFor, MAX_STARS, materialsFor, scrollsFor } from './stars.ts';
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

function gainText({ lv, star }: StarCannon): string {
  const cap = maxLevelOf(lv, star + 1);
  const more = cap - maxLevelOf(lv, star);
  const words = [
    `等级上限：${cap === Infinity ? '无上限' : `${cap}（+${more}）`}`,
    `伤害x${isGod(lv) ? 2.4 : 2.2}倍`,
    UNLOCKS[star + 1],
  ];
  return words.filter(Boolean).join('   ');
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
export function starUpPage(hall: StarCannonScreen): StarCannonPage {
  const { node, parts } = starUpLayout();
  const slots = [parts.material0, parts.material1, parts.material2];
  /** Selected materials for each requirement. They are reset when the cannon gains a star. */
  let chosen: StarCannonRecord[][] = [];
  let shownStar = 0;

  function show(cannon: StarCannon): void {
    const { type, lv, star } = cannon;
    const needs = materialsFor(cannon);
    const all = starCannons();
    if (star !== shownStar) chosen = needs.map(() => []);
    shownStar = star;
    parts.now.show(star);
    parts.next.show(Math.min(MAX_STARS, star + 1));
    parts.gain.text = gainText(cannon);
    slots.forEach((slot, index) => {
      const need = needs[index];
      slot.active = need !== undefined;
      if (!need) return;
      const fitting = all.filter((other) => isMaterialFor(need, cannon, other));
      // Drop selected cannons that the player no longer owns.
      chosen[index] = chosen[index].filter((detail) => fitting.some(({ d }) => d === detail));
      const elsewhere = chosen.filter((_, other) => other !== index).flat();
      const free = fitting.filter(({ d }) => !elsewhere.includes(d));
      slot.x = STEP * (index - (needs.length - 1) / 2);
      if (need.of === 'kind') slot.cell.show({ type, lv, star: need.star });
      else slot.cell.showAny(need.star, need.of === 'line' ? `ui/type-${getPaoTypeIndex(type, lv)}` : undefined);
      slot.count(chosen[index].length, need.count, free.length >= need.count);
      slot.tapped = () =>
        Main.open('starMaterials', {
          cannons: free,
          count: need.count,
          chosen: chosen[index],
          choose(picked) {
            chosen[index] = [...picked];
            const now = cannonWith(hall.detail);
            if (now) show(now);
          },
        });
    });
    const scrolls = scrollsFor(star);
    const owned = held(ITEM.scroll);
    parts.scrolls.active = scrolls > 0;
    parts.scrolls.show(owned, scrolls, owned >= scrolls);
    const ready = owned >= scrolls && needs.every(({ count }, index) => chosen[index].length === count);
    parts.starUp.point = ready;
    // Only grey, not disabled: a tap still shows what is missing.
    parts.starUp.colour = ready ? 'green' : 'grey';
  }

  parts.starUp.tapped = () => {
    const from = parts.next.toWorld();
    const back = gainStar(hall.detail, chosen);
    if (back === false) return;
    // Prevent an accidental double tap from buying the star after this one.
    parts.starUp.rest(COOLDOWN);
    const star = shownStar + 1;
    hall.playUpgradeEffect();
    flyStar(hall, from, star);
    const full = star >= MAX_STARS;
    tip([full ? '升星成功，星级已达上限' : '升星成功', back].filter(Boolean).join('，'));
    if (full) hall.openPage('level');
  };
  return { node, update: show };
}
