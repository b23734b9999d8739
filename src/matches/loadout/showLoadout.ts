import { percent } from '../../core/percent.ts';
import type { Button } from '../../ui/button.ts';
import { helperShare } from '../core/techs.ts';
import { lockTextOf } from '../play/slots.ts';
import { describe, fragmentsOf, idsOf, type Loadout, nameOf } from './loadout.ts';
import type { LoadoutCell } from './loadoutCell.ts';
import { type LoadoutParts, showActions } from './loadoutLayout.ts';

/** Text and action of a button. Without an action, the button is disabled and the text says why. */
export interface LoadoutAction {
  text: string;
  run?(): void;
}

/** Callbacks for the slots. */
export interface SlotHandlers {
  choose(id: number): void;
  remove(id: number): void;
}

/** Shows the slots and the list of all skills or technologies. */
export function showCells(parts: LoadoutParts, loadout: Loadout, chosen: number, handlers: SlotHandlers): void {
  const { kind, slots, helpers } = loadout;
  const fill = (cell: LoadoutCell, id: number, lock: string, name: string) => {
    cell.show({ id: id || undefined, name, lock, chosen: id > 0 && id === chosen });
    cell.tapped = () => id && handlers.choose(id);
    cell.removed = () => handlers.remove(id);
  };
  for (const [slot, cell] of parts.slots.items.entries()) {
    fill(cell, slots[slot], lockTextOf(kind, slot), slots[slot] ? nameOf(kind, slots[slot]) : '');
  }
  for (const [slot, cell] of parts.assists.items.entries()) {
    fill(cell, helpers[slot], lockTextOf('helper', slot), percent(helperShare(slot)));
  }
  parts.stock.items = idsOf(kind).map((id) => ({
    id,
    name: nameOf(kind, id),
    chosen: id === chosen,
    fragments: fragmentsOf(kind, id),
    tag: slots.includes(id) ? '已装备' : kind === 'tech' && helpers.includes(id) ? '已助战' : undefined,
  }));
}

function showAction(button: Button, { text, run }: LoadoutAction): void {
  button.text = text;
  button.enabled = run !== undefined;
  button.tapped = run ?? (() => {});
}

/** Shows the description and the actions of the chosen skill or technology. */
export function showDescription(
  parts: LoadoutParts,
  { kind }: Loadout,
  chosen: number,
  [main, second]: readonly LoadoutAction[],
): void {
  parts.sign.picture = `match/${kind}/${chosen || 'none'}`;
  parts.name.text = chosen ? nameOf(kind, chosen) : '未选择';
  parts.desc.text = chosen ? describe(kind, chosen) : '请点击要查看的目标';
  showAction(parts.mainBtn, main);
  if (second) showAction(parts.assistBtn, second);
  const fragments = chosen ? fragmentsOf(kind, chosen) : undefined;
  showActions(parts, fragments ? 'fragments' : second ? 'two' : 'one');
  if (!fragments) return;
  const [has, needs] = fragments;
  parts.fragments.share = Math.min(1, has / needs);
  parts.fragments.text = `${has}/${needs}`;
}
