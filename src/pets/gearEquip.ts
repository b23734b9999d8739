/*
 * Connects the equipment window and the bulk sale popup to the rules that change the save. The
 * window keeps its slot, the listed pieces and the selected piece in closure variables, and
 * `update` redraws everything from these and the save. Taps, tab changes and changes of the
 * records all end in `update`, so no handler patches single parts of the picture.
 */
import type { PetEquip } from '../core/records.ts';
import { tip } from '../core/tip.ts';
import { GameAudio, Global, Main, PlayerInfo } from '../singletons.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import {
  equipGear,
  filterGear,
  type GearSlot,
  gearCount,
  gearLook,
  gearTexts,
  recycleGear,
  SLOTS,
  sortedGear,
} from './gearRules.ts';
import { gearLayout } from './gearWindow.ts';
import { recyclePopup } from './petPopups.ts';

/** Opens the equipment window: the piece in the slot, and all pieces in the bag that fit there. */
export function petGear(first: GearSlot): GameWindow | undefined {
  let slot = first;
  let pieces: readonly PetEquip[] = [];
  let picked: PetEquip | undefined;
  // The list holds display entries, not the pieces themselves, so the position of the tapped entry
  // leads back to its piece. This needs `pieces` and `parts.list.items` in the same order.
  const { node, parts } = gearLayout((gear) => {
    picked = pieces[parts.list.items.indexOf(gear)];
    update();
    parts.pickedCell.popIn();
  });

  function showDetails(side: 'worn' | 'picked', piece: PetEquip | undefined): void {
    parts[side].active = Boolean(piece);
    parts[`${side}Empty`].active = !piece;
    if (!piece) return;
    const { name, rarity, effect, set, colour } = gearTexts(piece);
    parts[`${side}Cell`].show(gearLook(piece));
    parts[`${side}Name`].text = name;
    parts[`${side}Name`].colour = colour;
    parts[`${side}Rarity`].text = rarity;
    parts[`${side}Effect`].text = effect;
    parts[`${side}Effect`].colour = colour;
    parts[`${side}Set`].text = set;
    parts[`${side}Set`].colour = colour;
  }

  function update(): void {
    const worn = PlayerInfo.userData.pet.equip[slot];
    pieces = sortedGear(slot);
    // A piece that was just put on or sold has left the bag, so it must not stay selected.
    if (picked && !pieces.includes(picked)) picked = undefined;
    showDetails('worn', worn);
    showDetails('picked', picked);
    parts.list.items = pieces.map((piece) => ({ ...gearLook(piece), chosen: piece === picked }));
    parts.noGear.active = pieces.length === 0;
    parts.count.text = `${gearCount()}/${Global.equipNum}`;
    parts.wearBtn.text = worn ? '替换' : '佩戴';
  }

  const tabs = node.tabs!;
  tabs.mark(SLOTS.indexOf(slot));
  tabs.onChoose = (tab) => {
    slot = SLOTS[tab];
    picked = undefined;
    parts.list.offset = 0;
    update();
  };
  // The records are changed in place, so only their content, not their reference, shows a change.
  // Selling relies on this watcher, because its handlers don't call `update`.
  watchRecords(node, () => JSON.stringify([PlayerInfo.userData.bag.equips, PlayerInfo.userData.pet.equip]), update);

  parts.wearBtn.tapped = () => {
    if (!picked) return tip('请先点击选择装备');
    equipGear(slot, picked);
    update();
    // The pop-in has to follow `update`, which puts the new piece into the cell.
    parts.wornCell.popIn();
  };
  parts.recycleBtn.tapped = () => {
    if (!picked) return tip('请先选择回收目标', 1.5);
    recycleGear([picked]);
    GameAudio?.playEff('buy');
  };
  parts.recycleAllBtn.tapped = () => Main.open('petRecycle');
  return node;
}

/** Opens the popup that sells all pieces of the selected slots and qualities for gold. */
export function petRecycle(): GameWindow | undefined {
  const { node, parts } = recyclePopup();
  const slots = [parts.collar, parts.helmet, parts.bracelet];
  const qualities = [parts.blue, parts.violet, parts.orange];
  parts.cancelBtn.tapped = () => node.close();
  parts.okBtn.tapped = () => {
    // The switches match `SLOTS` and the quality numbers by position: with only helmet and orange
    // on, this asks for slot `head` and quality 2. If no slot or no quality is on, nothing matches
    // and the tip appears.
    const pieces = filterGear({
      slots: SLOTS.filter((_, index) => slots[index].on),
      qualities: [0, 1, 2].filter((quality) => qualities[quality].on),
      sets: parts.sets.on,
    });
    recycleGear(pieces);
    if (pieces.length > 0) GameAudio?.playEff('buy');
    else tip('没有回收任何装备', 1.5);
    node.close();
  };
  return node;
}
