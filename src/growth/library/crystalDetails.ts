import { equipStrToList } from '../../core/crystals.ts';
import type { StarCannonRecord } from '../../core/records.ts';
import { Main } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { GOOD, SOFT } from '../../ui/tones.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { slotOf, unequipCrystal } from '../cannon/crystalPickerRules.ts';
import { crystalTexts } from './crystalTexts.ts';
import { detailPopup, SET_TINT } from './libraryLayout.ts';
import { heldCrystals } from './merging.ts';

/** Opens the details of a crystal. With `cannon`, which wears it, also shows the active set bonuses. */
export function crystalDetails(kind: number, grade: number, cannon?: StarCannonRecord): GameWindow | undefined {
  const { node, parts } = detailPopup();
  const { name, type, own, sets } = crystalTexts(kind, grade);
  node.title = name;
  parts.crystal.show({ kind, grade });
  parts.kind.text = `装备类型：${type}`;
  parts.quality.text = `品质：${grade + 1}`;
  parts.own.text = own.replace(/\+.*/, `<color=${GOOD}>$&</c>`);

  const pieces = cannon ? equipStrToList(cannon.eq).filter(({ lv }) => lv === grade).length : 0;
  parts.setTitle.text = cannon ? `【套装属性（${pieces}/4）】` : '【套装属性】';
  const lines = [
    [parts.set2, parts.set2Tag],
    [parts.set3, parts.set3Tag],
    [parts.set4, parts.set4Tag],
  ] as const;
  for (const [index, [line, tag]] of lines.entries()) {
    const lit = pieces >= index + 2;
    line.text = sets[index];
    line.colour = lit ? GOOD : SOFT;
    tag.tint = lit ? SET_TINT.on : SET_TINT.off;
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
