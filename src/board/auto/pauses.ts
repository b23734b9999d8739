import { MODES } from '../../data/board.ts';
import { PAGE } from '../../data/pages.ts';
import { bottom, Global, Guide, game, Main } from '../../singletons.ts';
import { boardMode } from '../rules/board.ts';

/** What plays by itself: the two automatic modes, the free merge, and the visitor. */
type Player = 'autoAdd' | 'autoCompose' | 'freeMerge' | 'ufo' | 'ufoNews';

/** Who "rests" loses no time. Who "waits" does: only what it would do is left out. */
type Pause = 'rests' | 'waits';

type Occasion = { when(): boolean } & { readonly [Name in Player]?: Pause };

const ALL = { autoAdd: 'rests', autoCompose: 'rests', freeMerge: 'rests', ufo: 'waits', ufoNews: 'waits' } as const;

/** In special modes all that goes on by itself stands still. */
export const boardWorks = (): boolean => MODES[boardMode(game, Global)].works;

/** What holds whom; the first row that speaks of a player counts. */
const OCCASIONS: readonly Occasion[] = [
  { when: () => !boardWorks(), ...ALL },
  { when: () => game.pvpWindow !== undefined, ...ALL },
  // Nobody touches the cannon that the player looks at, nor what he has chosen for it.
  {
    when: () => game.starCannon !== undefined,
    autoAdd: 'rests',
    autoCompose: 'rests',
    freeMerge: 'rests',
    ufo: 'waits',
  },
  // Anywhere else it goes on: free builds do, too, and would fill the grid.
  { when: () => (game.normalDetails ?? game.itemDetailsNode) !== undefined, freeMerge: 'rests' },
  { when: () => bottom.nowPage !== PAGE.battle, autoCompose: 'rests', ufo: 'waits' },
  { when: () => Main.popTarget !== undefined, autoCompose: 'waits', ufo: 'waits' },
  { when: () => Guide?.node.active === true && !Guide.free, autoCompose: 'waits', ufo: 'waits' },
  { when: () => Main.covered, ufo: 'waits' },
];

export function pauseOf(player: Player): Pause | undefined {
  for (let row = 0; row < OCCASIONS.length; row++) {
    const occasion = OCCASIONS[row];
    if (occasion[player] && occasion.when()) return occasion[player];
  }
  return undefined;
}
