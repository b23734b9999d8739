import { eachTick } from '../../engine/component.ts';
import { runSafely } from '../../engine/failures.ts';
import type { Node } from '../../engine/node.ts';
import { AD, game } from '../../singletons.ts';
import type { Button } from '../../ui/button.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import type { AdRequest } from './adRequests.ts';
import { afterBoxes } from './boxes.ts';
import { SCREEN_ADS, type Screen, type ScreenAds } from './places.ts';

/** Seconds in which the button ignores a second tap, until the kit's screen has appeared. */
const TAP_PAUSE = 2;

/** Sends requests to the kit. If it fails, the screen has to work all the same. */
function sendRequests(requests: readonly AdRequest[] = [], screen: Node, dismissed: () => void): void {
  for (const ask of requests) runSafely(() => ask(screen, dismissed));
}

/**
 * Shows the kit's screens before a button takes effect. Returns a function for dismissed banners that does the same
 * once.
 */
function addBoxes(screen: Node, { before, when }: NonNullable<ScreenAds['boxes']>): () => void {
  const button = screen.find(before) as Button;
  const { tapped } = button;
  const goOn = afterBoxes(() => {
    // The player may have left the screen or pressed something else meanwhile.
    if (screen.active && button.active && !(screen as GameWindow).busy && !AD.lookAdIng) tapped();
  });
  if (when === 'always') {
    button.tapped = () => {
      button.rest(TAP_PAUSE);
      goOn();
    };
  }
  let isDismissed = false;
  return () => {
    // The kit may report this twice, or after the screen has closed.
    if (isDismissed || screen.destroyed) return;
    isDismissed = true;
    goOn();
  };
}

/** Makes the requests of a screen that has appeared. */
export function requestAdsOnOpen(name: Screen, screen: Node): void {
  const { onOpen: comes, boxes } = SCREEN_ADS[name] ?? {};
  sendRequests(comes, screen, boxes ? addBoxes(screen, boxes) : () => {});
}

/** Makes the requests of a screen that closes, such as hiding its ads. */
export function requestAdsOnClose(name: Screen, screen: Node): void {
  sendRequests(SCREEN_ADS[name]?.onClose, screen, () => {});
}

const battlePageUse = () => (game.editing ? 'editing' : game.sltBoxs ? 'trial' : undefined);

/** Shows the ads of the battle page, and new ones whenever it is used for something else. */
export function startBattlePageAds(page: Node): void {
  requestAdsOnOpen('game', page);
  let use = battlePageUse();
  eachTick(page, () => {
    const now = battlePageUse();
    if (now === use) return;
    use = now;
    if (now) requestAdsOnOpen(now, page);
  });
}
