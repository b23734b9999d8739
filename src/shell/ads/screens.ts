import { eachTick } from '../../engine/component.ts';
import { guarded } from '../../engine/failures.ts';
import type { Node } from '../../engine/node.ts';
import { AD, game } from '../../singletons.ts';
import type { Button } from '../../ui/button.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import type { Ask } from './asks.ts';
import { pastBoxes } from './boxes.ts';
import { PLACES, type Place, type Screen } from './places.ts';

/** Time for a box to come, in seconds: a hasty second tap doesn't pass it. */
const REST = 2;

/** Whatever becomes of the kit, the screen is there. */
function askAll(asks: readonly Ask[] = [], screen: Node, aside: () => void): void {
  for (const ask of asks) guarded(() => ask(screen, aside));
}

/** Puts the boxes before a button, and gives the same way, once, to who comes from the banner. */
function layBoxes(screen: Node, { before, when }: NonNullable<Place['boxes']>): () => void {
  const button = screen.find(before) as Button;
  const { tapped } = button;
  const goOn = pastBoxes(() => {
    // Meanwhile the player may have gone another way.
    if (screen.active && button.active && !(screen as GameWindow).busy && !AD.lookAdIng) tapped();
  });
  if (when === 'always') {
    button.tapped = () => {
      button.rest(REST);
      goOn();
    };
  }
  let aside = false;
  return () => {
    // A kit may tell of it twice, or when the screen has long gone.
    if (aside || screen.destroyed) return;
    aside = true;
    goOn();
  };
}

export function screenComes(name: Screen, screen: Node): void {
  const { comes, boxes } = PLACES[name] ?? {};
  askAll(comes, screen, boxes ? layBoxes(screen, boxes) : () => {});
}

export function screenGoes(name: Screen, screen: Node): void {
  askAll(PLACES[name]?.goes, screen, () => {});
}

const useOf = () => (game.editing ? 'editing' : game.sltBoxs ? 'trial' : undefined);

/** The battle page is there, and is lent to others now and then. */
export function startPlaces(page: Node): void {
  screenComes('game', page);
  let use = useOf();
  eachTick(page, () => {
    const now = useOf();
    if (now === use) return;
    use = now;
    if (now) screenComes(now, page);
  });
}
