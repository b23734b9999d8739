import { MODES } from '../../data/board.ts';
import { PAGE } from '../../data/pages.ts';
import { bottom, Global, Guide, game, Main } from '../../singletons.ts';
import { boardMode } from '../rules/board.ts';

/** Everything that runs automatically: the two automatic modes, free merges, the UFO and its countdown. */
type AutoAction = 'autoAdd' | 'autoCompose' | 'freeMerge' | 'ufo' | 'ufoNews';

/** `rests` also stops the timer, so that no time is lost. `waits` only skips the action while the time runs on. */
type Pause = 'rests' | 'waits';

type PauseRule = { when(): boolean } & { readonly [Name in AutoAction]?: Pause };

const ALL_ACTIONS = {
  autoAdd: 'rests',
  autoCompose: 'rests',
  freeMerge: 'rests',
  ufo: 'waits',
  ufoNews: 'waits',
} as const;

/** Returns whether automatic actions run on the board. They stop in special modes, such as the formation editor. */
export const isAutomationAllowed = (): boolean => MODES[boardMode(game, Global)].works;

/** Situations in which automatic actions pause. The first matching row with an entry for the action counts. */
const PAUSE_RULES: readonly PauseRule[] = [
  { when: () => !isAutomationAllowed(), ...ALL_ACTIONS },
  { when: () => game.pvpWindow !== undefined, ...ALL_ACTIONS },
  // The window of a star cannon is open: nothing may change this cannon or the ones selected for it.
  {
    when: () => game.starCannon !== undefined,
    autoAdd: 'rests',
    autoCompose: 'rests',
    freeMerge: 'rests',
    ufo: 'waits',
  },
  // Free merges continue in all other windows, because free builds do too and would fill the grid.
  { when: () => (game.normalDetails ?? game.itemDetailsNode) !== undefined, freeMerge: 'rests' },
  { when: () => bottom.nowPage !== PAGE.battle, autoCompose: 'rests', ufo: 'waits' },
  { when: () => Main.popTarget !== undefined, autoCompose: 'waits', ufo: 'waits' },
  { when: () => Guide?.node.active === true && !Guide.free, autoCompose: 'waits', ufo: 'waits' },
  { when: () => Main.covered, ufo: 'waits' },
];

/** Returns whether an automatic action has to pause at the moment, and how. */
export function pauseOf(action: AutoAction): Pause | undefined {
  for (let index = 0; index < PAUSE_RULES.length; index++) {
    const rule = PAUSE_RULES[index];
    if (rule[action] && rule.when()) return rule[action];
  }
  return undefined;
}
