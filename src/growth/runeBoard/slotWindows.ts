import { placeInGrid } from '../../engine/grid.ts';
import { GameAudio, Main } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { onHold } from '../../ui/hold.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { canUpgrade, hasMaxLevel, upgradeCost, upgradeRune } from '../runes.ts';
import { levelUpPopup, RUNE_GRID, slotPopup, swapPopup } from './runePopups.ts';
import { RuneSlot } from './runeSlot.ts';
import { effectText, levelText, ownedGems, runeLook, runeOf, runeState } from './runeTexts.ts';
import { codeOf, insertRune, isInserted, kindOf, ownedRunes, type Place, SLOT } from './slots.ts';

/**
 * Opens the popup for selecting the rune of a slot. The rune is placed after the popup has closed, so that the player
 * sees the board change.
 */
export function stoneAttrNode(place: Place): GameWindow | undefined {
  const { node, parts } = slotPopup();
  const kind = kindOf(place);
  const current = codeOf(place);
  let selected = current;

  const cells = ownedRunes(kind).map((rune) => {
    const cell = parts.listNode.add(new RuneSlot(RUNE_GRID.size));
    onTap(cell, () => {
      selected = rune;
      update();
    });
    return { cell, rune };
  });
  placeInGrid(
    cells.map(({ cell }) => cell),
    RUNE_GRID.columns,
    RUNE_GRID.step,
  );
  parts.noRunes.active = cells.length === 0;
  for (const part of [parts.choose, parts.saveBtn]) part.active = cells.length > 0;

  function update(): void {
    for (const { cell, rune } of cells) {
      cell.show(runeLook(rune));
      cell.chosen = rune === selected;
      cell.used = isInserted(rune);
    }
    const hasRune = selected >= 0;
    parts.about.active = hasRune;
    parts.nothing.active = !hasRune;
    parts.slot.show({ kind, code: selected });
    if (!hasRune) return;
    const rune = runeOf(selected);
    parts.name.text = rune.name;
    parts.level.text = levelText(rune.lv);
    parts.attr.text = effectText(rune);
    parts.levelUpBtn.redDot = canUpgrade(rune);
  }
  watchRecords(node, runeState, update);

  parts.levelUpBtn.tapped = () => Main.open('stoneLvUpNode', selected);
  parts.drawBtn.tapped = () => node.close(() => Main.open('stoneBuyNode'));
  parts.saveBtn.tapped = () =>
    node.close(() => {
      if (selected === current) return;
      if (current === SLOT.empty) insertRune(selected, place);
      else Main.open('stoneChangeNode', selected, place);
    });
  return node;
}

/** Asks the player to confirm that a rune replaces another one. */
export function stoneChangeNode(newId: number, place: Place): GameWindow | undefined {
  const { node, parts } = swapPopup();
  const sides = [
    [codeOf(place), parts.oldSlot, parts.oldName, parts.oldAttr],
    [newId, parts.newSlot, parts.newName, parts.newAttr],
  ] as const;
  for (const [id, slot, name, attr] of sides) {
    const rune = runeOf(id);
    slot.show({ ...runeLook(id), canUpgrade: false });
    name.text = rune.name;
    attr.text = effectText(rune, rune.lv, '\n');
  }
  parts.okBtn.tapped = () => node.close(() => insertRune(newId, place));
  return node;
}

/** Opens the popup that upgrades a rune with spare copies and gems. Holding the button buys several levels. */
export function stoneLvUpNode(id: number): GameWindow | undefined {
  const { node, parts } = levelUpPopup();
  const lights = node.bg.add(new MergeLights());
  parts.slot.show({ kind: runeOf(id).type, code: id });
  parts.copies.icon = `rune/${id}`;
  watchRecords(node, runeState, () => {
    const rune = runeOf(id);
    const { copies, gems } = upgradeCost(rune);
    const isMaxLevel = hasMaxLevel(rune);
    parts.name.text = rune.name;
    parts.nowLevel.text = levelText(rune.lv);
    parts.nowAttr.text = effectText(rune);
    parts.nextLevel.text = levelText(rune.lv + 1);
    parts.nextAttr.text = effectText(rune, rune.lv + 1);
    for (const part of [parts.nextNode, parts.arrow, parts.copies, parts.gems]) part.active = !isMaxLevel;
    parts.copies.show(rune.stoneNum, copies, rune.stoneNum >= copies);
    const owned = ownedGems();
    parts.gems.show(owned, gems.num, owned >= gems.num);
    parts.okBtn.text = isMaxLevel ? '等级已满' : '升级';
    parts.okBtn.enabled = canUpgrade(rune);
  });
  onHold(parts.okBtn, () => {
    if (!upgradeRune(id)) return false;
    GameAudio?.playEff('buy');
    lights.flash(parts.slot.x, parts.slot.y);
    return true;
  });
  return node;
}
