/*
 * Builds the popup for one crystal from its texts. If a cannon is passed, its equipped crystals
 * are counted to mark the set bonuses that it has reached. The cannon also decides the mode:
 * without one the popup shows the stock, with one it shows the buttons for changing and taking
 * off. Both buttons close the popup first and do their work in the close callback.
 */
import { equipStrToList } from '../../core/crystals.ts';
import type { StarCannonRecord } from '../../core/records.ts';
import { Main } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { COLOUR } from '../../ui/style.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { slotOf, unequipCrystal } from '../cannon/equippedCrystals.ts';
import { crystalDetailsLayout, SET_TINT } from './crystalDetailsLayout.ts';
import { crystalTexts } from './crystalTexts.ts';
import { heldCrystals } from './merging.ts';

/** Opens the details of a crystal. `cannon` is the cannon that wears it, if any: its active set bonuses stand out. */
export function crystalDetails(kind: number, grade: number, cannon?: StarCannonRecord): GameWindow | undefined {
  const { node, parts } = crystalDetailsLayout();
  const { name, type, effect, sets } = crystalTexts(kind, grade);
  node.title = name;
  parts.crystal.show({ kind, grade });
  parts.kind.text = `装备类型：${type}`;
  // Grades count from 0, so grade 0 is displayed as quality 1.
  parts.quality.text = `品质：${grade + 1}`;
  // Highlight the value, which begins with a plus sign.
  parts.effect.text = effect.replace(/\+.*/, `<color=${COLOUR.positive}>$&</c>`);

  // Counts by grade alone, whatever the kind: worn grades 2, 2, 2 and 0 give 3 for a crystal of
  // grade 2.
  const sameGrade = cannon ? equipStrToList(cannon.eq).filter(({ lv }) => lv === grade).length : 0;
  parts.setTitle.text = cannon ? `【套装属性（${sameGrade}/4）】` : '【套装属性】';
  const lines = [
    [parts.set2, parts.set2Tag],
    [parts.set3, parts.set3Tag],
    [parts.set4, parts.set4Tag],
  ] as const;
  for (const [index, [line, tag]] of lines.entries()) {
    // The first line needs two crystals, hence the offset: with 3 of the same grade, indexes 0 and
    // 1 are active and index 2, which needs 4, isn't.
    const isActive = sameGrade >= index + 2;
    line.text = sets[index];
    line.colour = isActive ? COLOUR.positive : COLOUR.secondary;
    tag.tint = isActive ? SET_TINT.on : SET_TINT.off;
  }

  parts.stock.active = !cannon;
  watchRecords(
    node,
    () => heldCrystals(kind, grade),
    (held) => {
      parts.stock.text = `库存数量：${held}`;
    },
  );
  parts.change.active = cannon !== undefined;
  if (cannon) {
    parts.changeBtn.tapped = () => node.close(() => Main.open('crystalPicker', cannon, slotOf(kind)));
    parts.takeOffBtn.tapped = () => node.close(() => unequipCrystal(cannon, slotOf(kind)));
  }
  return node;
}
