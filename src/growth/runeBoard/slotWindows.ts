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
import { effectText, levelText, ownedCrystals, runeLook, runeOf, runeState } from './runeTexts.ts';
import { codeOf, insertRune, isInserted, kindOf, ownedRunes, type Place, SLOT } from './slots.ts';

/**
 * Opens the popup for selecting the rune of a slot. The rune is placed after the popup has closed, so that the player
 * sees the board change.
 */
export function stoneAttrNode(place: Place): GameWindow | undefined {
  const { node, parts } = slotPopup();
  const kind = kindOf(place);
  const held = codeOf(place);
  let chosen = held;

  const cells = ownedRunes(kind).map((rune) => {
    const cell = parts.listNode.add(new RuneSlot(RUNE_GRID.size));
    onTap(cell, () => {
      chosen = rune;
      show();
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

  function show(): void {
    for (const { cell, rune } of cells) {
      cell.show(runeLook(rune));
      cell.chosen = rune === chosen;
      cell.used = isInserted(rune);
    }
    const full = chosen >= 0;
    parts.about.active = full;
    parts.nothing.active = !full;
    parts.slot.show({ kind, code: chosen });
    if (!full) return;
    const rune = runeOf(chosen);
    parts.name.text = rune.name;
    parts.level.text = levelText(rune.lv);
    parts.attr.text = effectText(rune);
    parts.levelUpBtn.point = canUpgrade(rune);
  }
  watchRecords(node, runeState, show);

  parts.levelUpBtn.tapped = () => Main.open('stoneLvUpNode', chosen);
  parts.drawBtn.tapped = () => node.close(() => Main.open('stoneBuyNode'));
  parts.saveBtn.tapped = () =>
    node.close(() => {
      if (chosen === held) return;
      if (held === SLOT.empty) insertRune(chosen, place);
      else Main.open('stoneChangeNode', chosen, place);
    });
  return node;
}

/** Asks the player to confirm that a rune replaces another one. */
export function stoneChangeNode(rune: number, place: Place): GameWindow | undefined {
  const { node, parts } = swapPopup();
  const sides = [
    [codeOf(place), parts.oldSlot, parts.oldName, parts.oldAttr],
    [rune, parts.newSlot, parts.newName, parts.newAttr],
  ] as const;
  for (const [id, slot, name, attr] of sides) {
    const one = runeOf(id);
    slot.show({ ...runeLook(id), canUpgrade: false });
    name.text = one.name;
    attr.text = effectText(one, one.lv, '\n');
  }
  parts.okBtn.tapped = () => node.close(() => insertRune(rune, place));
  return node;
}

/** Opens the popup that upgrades a rune with spare copies and crystals. Holding the button buys several levels. */
export function stoneLvUpNode(id: number): GameWindow | undefined {
  const { node, parts } = levelUpPopup();
  const lights = node.bg.add(new MergeLights('raised'));
  parts.slot.show({ kind: runeOf(id).type, code: id });
  parts.copies.icon = `rune/${id}`;
  watchRecords(node, runeState, () => {
    const rune = runeOf(id);
    const { copies, crystals } = upgradeCost(rune);
    const full = hasMaxLevel(rune);
    parts.name.text = rune.name;
    parts.nowLevel.text = levelText(rune.lv);
    parts.nowAttr.text = effectText(rune);
    parts.nextLevel.text = levelText(rune.lv + 1);
    parts.nextAttr.text = effectText(rune, rune.lv + 1);
    for (const part of [parts.nextNode, parts.arrow, parts.copies, parts.crystals]) part.active = !full;
    parts.copies.show(rune.stoneNum, copies, rune.stoneNum >= copies);
    const owned = ownedCrystals();
    parts.crystals.show(owned, crystals.num, owned >= crystals.num);
    parts.okBtn.text = full ? '等级已满' : '升级';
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
