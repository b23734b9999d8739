import { tip } from '../../core/tip.ts';
import { matchTechs } from '../../data/matchSkills.ts';
import { placeInGrid } from '../../engine/grid.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import type { Side } from '../core/side.ts';
import { MAX_TECH_LEVEL } from '../core/techs.ts';
import { pairLayout } from './pairLayout.ts';

/**
 * Opens a window to choose two technologies whose next upgrade is linked. Returns undefined if fewer than two can be
 * upgraded.
 */
export function hezongSet({ techs }: Side, chosen: (one: number, two: number) => void): GameWindow | undefined {
  const ids = techs.slots.filter((id) => id > 0 && techs.level(id) < MAX_TECH_LEVEL);
  if (ids.length < 2) {
    tip('合纵需存在两个未满级的科技');
    return undefined;
  }
  const { node, parts } = pairLayout();
  const cards = parts.cards.items;
  let pair: number[] = [];

  function choose(id: number): void {
    if (pair.includes(id)) pair = pair.filter((one) => one !== id);
    // The new choice comes first. The former first choice stays, the second is dropped.
    else pair = pair.length < 2 ? [...pair, id] : [id, pair[0]];
    ids.forEach((one, index) => {
      cards[index].chosen = (pair.indexOf(one) + 1) as 0 | 1 | 2;
    });
  }

  cards.forEach((card, index) => {
    const id = ids[index];
    card.active = id !== undefined;
    if (!card.active) return;
    const { name, cost, step } = matchTechs[id];
    const level = techs.level(id);
    card.show(id, name, level, cost + level * step);
    card.tapped = () => choose(id);
  });
  placeInGrid(cards.slice(0, ids.length), 3, 206, 252);

  parts.okBtn.tapped = () => {
    const [one, two] = pair;
    if (!two) {
      tip('请选择两个科技');
      return;
    }
    chosen(one, two);
    node.close();
  };
  return node;
}
