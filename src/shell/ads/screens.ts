import { eachTick } from '../../engine/component.ts';
import { runSafely } from '../../engine/failures.ts';
import type { Node } from '../../engine/node.ts';
import { AD, game } from '../../singletons.ts';
import type { Button } from '../../ui/button.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import type { AdRequest } from './adRequests.ts';
import { afterBoxes } from './boxes.ts';
import { type AdScreen, SCREEN_ADS, type ScreenAds } from './places.ts';

/** Seconds in which the button ignores a second tap, until the kit's box has appeared. */
const TAP_PAUSE = 2;

/** Sends requests to the kit. If one fails, the screen still has to work. */
function sendRequests(requests: readonly AdRequest[] = [], screen: Node, dismissed: () => void): void {
  for (const request of requests) runSafely(() => request(screen, dismissed));
}

/**
 * Shows the kit's boxes before a button takes effect. Returns a callback for a dismissed banner, which then presses the
 * button in the same way, but only once.
 */
function addBoxes(screen: Node, { before, when }: NonNullable<ScreenAds['boxes']>): () => void {
  const button = screen.find(before) as Button;
  const { tapped } = button;
  const showBoxesThenTap = afterBoxes(() => {
    // The player may have left the screen or pressed something else meanwhile.
    if (screen.active && button.active && !(screen as GameWindow).busy && !AD.lookAdIng) tapped();
  });
  if (when === 'always') {
    button.tapped = () => {
      button.ignoreTapsFor(TAP_PAUSE);
      showBoxesThenTap();
    };
  }
  let isDismissed = false;
  return () => {
    // The kit may report this twice, or after the screen has closed.
    if (isDismissed || screen.destroyed) return;
    isDismissed = true;
    showBoxesThenTap();
  };
}

/** Sends the requests of a screen that has appeared. */
export function requestAdsOnOpen(name: AdScreen, screen: Node): void {
  const { onOpen, boxes } = SCREEN_ADS[name] ?? {};
  sendRequests(onOpen, screen, boxes ? addBoxes(screen, boxes) : () => {});
}

/** Sends the requests of a screen that closes, such as hiding its ads. */
export function requestAdsOnClose(name: AdScreen, screen: Node): void {
  sendRequests(SCREEN_ADS[name]?.onClose, screen, () => {});
}

/** Returns what the battle page is used for at the moment, besides the usual battle. */
function battlePageUse(): 'editing' | 'trial' | undefined {
  if (game.editing) return 'editing';
  return game.sltBoxs ? 'trial' : undefined;
}

/** Shows the ads of the battle page, and new ones whenever it is used for something else. */
export function startBattlePageAds(page: Node): void {
  requestAdsOnOpen('game', page);
  let lastUse = battlePageUse();
  eachTick(page, () => {
    const use = battlePageUse();
    if (use === lastUse) return;
    lastUse = use;
    if (use) requestAdsOnOpen(use, page);
  });
}
