import { percent } from '../../core/percent.ts';
import type { Button } from '../../ui/button.ts';
import { shareOf } from '../core/techs.ts';
import { lockOf } from '../play/slots.ts';
import { describe, fragmentsOf, idsOf, type Loadout, nameOf } from './loadout.ts';
import type { LoadoutCell } from './loadoutCell.ts';
import { type LoadoutParts, showActions } from './loadoutLayout.ts';

/** Text and action of a button. Without an action, the button is disabled and the text says why. */
export interface Offer {
  text: string;
  act?(): void;
}

/** Callbacks for the slots. */
export interface SlotTaps {
  choose(id: number): void;
  takeOut(id: number): void;
}

/** Shows the slots and the list of all skills or technologies. */
export function showCells(parts: LoadoutParts, loadout: Loadout, chosen: number, taps: SlotTaps): void {
  const { kind, slots, helpers } = loadout;
  const fill = (cell: LoadoutCell, id: number, lock: string, name: string) => {
    cell.show({ id: id || undefined, name, lock, chosen: id > 0 && id === chosen });
    cell.tapped = () => id && taps.choose(id);
    cell.removed = () => taps.takeOut(id);
  };
  for (const [slot, cell] of parts.slots.items.entries()) {
    fill(cell, slots[slot], lockOf(kind, slot), slots[slot] ? nameOf(kind, slots[slot]) : '');
  }
  for (const [slot, cell] of parts.assists.items.entries()) {
    fill(cell, helpers[slot], lockOf('helper', slot), percent(shareOf(slot)));
  }
  parts.stock.items = idsOf(kind).map((id) => ({
    id,
    name: nameOf(kind, id),
    chosen: id === chosen,
    fragments: fragmentsOf(kind, id),
    tag: slots.includes(id) ? '已装备' : kind === 'tech' && helpers.includes(id) ? '已助战' : undefined,
  }));
}

function offer(button: Button, { text, act }: Offer): void {
  button.text = text;
  button.enabled = act !== undefined;
  button.tapped = act ?? (() => {});
}

/** Shows the description of the chosen one and its actions. */
export function showChosenOne(
  parts: LoadoutParts,
  { kind }: Loadout,
  chosen: number,
  [main, second]: readonly Offer[],
): void {
  parts.sign.picture = `match/${kind}/${chosen || 'none'}`;
  parts.name.text = chosen ? nameOf(kind, chosen) : '未选择';
  parts.desc.text = chosen ? describe(kind, chosen) : '请点击要查看的目标';
  offer(parts.mainBtn, main);
  if (second) offer(parts.assistBtn, second);
  const fragments = chosen ? fragmentsOf(kind, chosen) : undefined;
  showActions(parts, fragments ? 'fragments' : second ? 'two' : 'one');
  if (!fragments) return;
  const [has, needs] = fragments;
  parts.fragments.share = Math.min(1, has / needs);
  parts.fragments.text = `${has}/${needs}`;
}
