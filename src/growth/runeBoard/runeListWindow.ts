import { getStoneListByType } from '../../core/growth.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { runeListPopup } from './runePopups.ts';
import { effectText, levelText, runeOf } from './runeTexts.ts';

const KINDS = [0, 1, 2];

/** Opens the list of all runes, including those that the player has never drawn. */
export function stoneBookNode(): GameWindow | undefined {
  const { node, parts } = runeListPopup((row, id) => {
    const rune = runeOf(id);
    row.slot.show({ kind: rune.type, code: id });
    row.name.text = rune.name;
    row.level.text = levelText(rune.lv);
    row.attr.text = effectText(rune);
  });
  const { filter, list } = parts;
  filter.onChoose = (choice) => {
    // The first filter shows all classes.
    const kinds = choice === 0 ? KINDS : [choice - 1];
    list.items = kinds.flatMap((kind) => getStoneListByType(kind).map(({ id }) => id));
    list.offset = 0;
  };
  filter.onChoose(0);
  return node;
}
