/*
 * Lets the player pick one of the held grades of a slot's crystal kind and equips it. The
 * selection lives in a local variable; each tap in the list changes it and calls `update`, which
 * redraws the list and the attribute texts.
 */
import type { StarCannonRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { crystals } from '../../data/crystals.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { crystalTexts } from '../library/crystalTexts.ts';
import { heldCrystals } from '../library/merging.ts';
import { crystalPickerLayout } from './crystalPickerLayout.ts';
import { equipCrystal, heldGrades, kindOfSlot } from './equippedCrystals.ts';

/**
 * Selects the crystal for a slot of a star cannon. The crystal is equipped after the window has closed, so that the
 * player sees the slot change.
 */
export function crystalPicker(cannon: StarCannonRecord, slot: number): GameWindow | undefined {
  const kind = kindOfSlot(slot);
  // Read once, highest grade first. Only the counts are read again in `update`.
  const grades = heldGrades(kind);
  let selected: number | undefined;
  const { node, parts } = crystalPickerLayout(({ grade }) => {
    selected = grade;
    update();
  });
  const name = `${crystals[kind].type}晶体`;
  node.title = `选择${name}`;
  parts.none.text = grades.length > 0 ? '' : `背包中没有${name}`;
  parts.attrs.active = grades.length > 0;
  parts.equip.enabled = grades.length > 0;

  function update(): void {
    parts.list.items = grades.map((grade) => ({
      kind,
      grade,
      count: String(heldCrystals(kind, grade)),
      chosen: grade === selected,
    }));
    // Compared with undefined because grade 0 is a valid choice that a truthiness test would
    // reject.
    parts.lines.active = selected !== undefined;
    parts.head.text = selected === undefined ? '请先选择目标' : '【装备属性】';
    if (selected === undefined) return;
    const { effect, sets } = crystalTexts(kind, selected);
    parts.value.text = effect;
    [parts.set2.text, parts.set3.text, parts.set4.text] = sets;
  }
  update();

  // `equipCrystal` checks the bag again, returns the replaced crystal to it and saves.
  parts.equip.tapped = () => {
    const grade = selected;
    if (grade === undefined) tip('请先选择目标');
    else node.close(() => equipCrystal(cannon, slot, grade));
  };
  return node;
}
