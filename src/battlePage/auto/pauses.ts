import { MODES } from '../../data/mergeGrid.ts';
import { PAGE } from '../../data/pages.ts';
import { bottom, Global, Guide, game, Main } from '../../singletons.ts';
import { boardMode } from '../rules/board.ts';

/** Everything that runs automatically: the two automatic modes, free merges, the UFO and its countdown. */
type AutoAction = 'autoAdd' | 'autoCompose' | 'freeMerge' | 'ufo' | 'ufoCountdown';

/** `pause` also stops the timer of the action, so that no time is lost. `skip` only leaves out the action. */
type Pause = 'pause' | 'skip';

type PauseRule = { when(): boolean } & { readonly [Name in AutoAction]?: Pause };

const ALL_ACTIONS = {
  autoAdd: 'pause',
  autoCompose: 'pause',
  freeMerge: 'pause',
  ufo: 'skip',
  ufoCountdown: 'skip',
} as const;

/**
 * Returns whether automatic actions run in the merge grid. They stop in special modes, such as the formation editor.
 */
export const isAutomationAllowed = (): boolean => MODES[boardMode(game, Global)].automation;

/** Situations in which automatic actions pause. The first matching row with an entry for the action counts. */
const PAUSE_RULES: readonly PauseRule[] = [
  { when: () => !isAutomationAllowed(), ...ALL_ACTIONS },
  { when: () => game.pvpWindow !== undefined, ...ALL_ACTIONS },
  // The window of a star cannon is open: nothing may change this cannon or the ones selected for it.
  {
    when: () => game.starCannon !== undefined,
    autoAdd: 'pause',
    autoCompose: 'pause',
    freeMerge: 'pause',
    ufo: 'skip',
  },
  // Free merges continue in all other windows, because free builds do too and would fill the grid.
  { when: () => (game.normalDetails ?? game.itemDetailsNode) !== undefined, freeMerge: 'pause' },
  { when: () => bottom.nowPage !== PAGE.battle, autoCompose: 'pause', ufo: 'skip' },
  { when: () => Main.popTarget !== undefined, autoCompose: 'skip', ufo: 'skip' },
  { when: () => Guide?.node.active === true && !Guide.allowsTouches, autoCompose: 'skip', ufo: 'skip' },
  { when: () => Main.covered, ufo: 'skip' },
];

/** Returns whether an automatic action has to pause at the moment, and how. */
export function pauseOf(action: AutoAction): Pause | undefined {
  for (let index = 0; index < PAUSE_RULES.length; index++) {
    const rule = PAUSE_RULES[index];
    if (rule[action] && rule.when()) return rule[action];
  }
  return undefined;
}
