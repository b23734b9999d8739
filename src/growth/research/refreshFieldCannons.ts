import { after, type Cancel } from '../../engine/clock.ts';
import { boxsMap } from '../../singletons.ts';

/** Delay of the update after the last upgrade, in seconds. */
const DELAY = 0.3;

/** Ids of the upgraded cannons; 0 stands for all. */
const upgradedIds = new Set<number>();
let cancelUpdate: Cancel = () => {};

/**
 * Updates the cannons on the battlefield after an upgrade: those with this id, or all if it is 0. The update is
 * debounced, because it makes a cannon aim again: while the player holds an upgrade button, the cannons keep firing.
 */
export function refreshFieldCannons(id = 0): void {
  upgradedIds.add(id);
  cancelUpdate();
  cancelUpdate = after(DELAY, () => {
    if (upgradedIds.has(0)) boxsMap.updateStoneOrResearchBuff();
    else for (const id of upgradedIds) boxsMap.updateStoneOrResearchBuffById(id);
    upgradedIds.clear();
  });
}
