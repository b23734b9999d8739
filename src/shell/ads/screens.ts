import { eachTick } from '../../engine/component.ts';
import { runSafely } from '../../engine/failures.ts';
import type { Node } from '../../engine/node.ts';
import { AD, game } from '../../singletons.ts';
import type { Button } from '../../ui/button.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import type { AdRequest } from './adRequests.ts';
import { pastBoxes } from './boxes.ts';
import { PLACES, type Place, type Screen } from './places.ts';

/** Seconds in which the button ignores a second tap, until the kit's screen has appeared. */
const REST = 2;

/** Sends requests to the kit. If it fails, the screen has to work all the same. */
function askAll(asks: readonly AdRequest[] = [], screen: Node, aside: () => void): void {
  for (const ask of asks) runSafely(() => ask(screen, aside));
}

/**
 * Shows the kit's screens before a button takes effect. Returns a function for dismissed banners that does the same
 * once.
 */
function layBoxes(screen: Node, { before, when }: NonNullable<Place['boxes']>): () => void {
  const button = screen.find(before) as Button;
  const { tapped } = button;
  const goOn = pastBoxes(() => {
    // The player may have left the screen or pressed something else meanwhile.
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
    // The kit may report this twice, or after the screen has closed.
    if (aside || screen.destroyed) return;
    aside = true;
    goOn();
  };
}

/** Makes the requests of a screen that has appeared. */
export function screenComes(name: Screen, screen: Node): void {
  const { comes, boxes } = PLACES[name] ?? {};
  askAll(comes, screen, boxes ? layBoxes(screen, boxes) : () => {});
}

/** Makes the requests of a screen that closes, such as hiding its ads. */
export function screenGoes(name: Screen, screen: Node): void {
  askAll(PLACES[name]?.goes, screen, () => {});
}

const useOf = () => (game.editing ? 'editing' : game.sltBoxs ? 'trial' : undefined);

/** Shows the ads of the battle page, and new ones whenever it is used for something else. */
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
