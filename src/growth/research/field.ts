import { after, type Cancel } from '../../engine/clock.ts';
import { boxsMap } from '../../singletons.ts';

const REST = 0.3;

const grown = new Set<number>();
let waiting: Cancel = () => {};

/**
 * A kind has grown, or all have. On the field a cannon then takes aim anew: while a button is held, those there fight on,
 * and grow when it rests.
 */
export function strengthenField(kind = 0): void {
  grown.add(kind);
  waiting();
  waiting = after(REST, () => {
    if (grown.has(0)) boxsMap.updateStoneOrResearchBuff();
    else for (const id of grown) boxsMap.updateStoneOrResearchBuffById(id);
    grown.clear();
  });
}
