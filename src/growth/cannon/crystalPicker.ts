import type { StarCannonRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { crystals } from '../../data/crystals.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { crystalTexts } from '../library/crystalTexts.ts';
import { heldCrystals } from '../library/merging.ts';
import { crystalPickerLayout } from './crystalPickerLayout.ts';
import { equipCrystal, heldGrades, kindOfSlot } from './crystalPickerRules.ts';

/**
 * Selects the crystal for a slot of a star cannon. The crystal is equipped after the window has closed, so that the
 * player sees the slot change.
 */
export function crystalPicker(cannon: StarCannonRecord, slot: number): GameWindow | undefined {
  const kind = kindOfSlot(slot);
  const held = heldGrades(kind);
  let chosen: number | undefined;
  const { node, parts } = crystalPickerLayout(({ grade }) => {
    chosen = grade;
    show();
  });
  const name = `${crystals[kind].type}晶体`;
  node.title = `选择${name}`;
  parts.none.text = held.length > 0 ? '' : `背包中没有${name}`;
  parts.attrs.active = held.length > 0;
  parts.equip.enabled = held.length > 0;

  function show(): void {
    parts.list.items = held.map((grade) => ({
      kind,
      grade,
      count: String(heldCrystals(kind, grade)),
      chosen: grade === chosen,
    }));
    parts.lines.active = chosen !== undefined;
    parts.head.text = chosen === undefined ? '请先选择目标' : '【装备属性】';
    if (chosen === undefined) return;
    const { own, sets } = crystalTexts(kind, chosen);
    parts.value.text = own;
    [parts.set2.text, parts.set3.text, parts.set4.text] = sets;
  }
  show();

  parts.equip.tapped = () => {
    const grade = chosen;
    if (grade === undefined) tip('请先选择目标');
    else node.close(() => equipCrystal(cannon, slot, grade));
  };
  return node;
}
