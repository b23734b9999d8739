import { tip } from '../../core/tip.ts';
import { PAGE } from '../../data/pages.ts';
import type { Component } from '../../engine/component.ts';
import type { Node } from '../../engine/node.ts';
import { bottom, Global, game, Main, monsters } from '../../singletons.ts';
import type { BattlePage } from '../battlePage.ts';
import type { BarParts } from '../bottom/barLayout.ts';
import { boardMode } from '../rules/board.ts';

/** Functions for the modes that replace the controls of the battle page: formation editor, forge and special fights. */

/** Seconds in which the build button ignores taps. */
const BUILD_PAUSE = 0.3;

/** Returns the nodes around the field and the grid, which are hidden in all these modes. */
export const controlsOf = (
  { topUiNode, sideNode, toolNode }: BattlePage,
  { bar, foot, free, btnsNode, buildBtn }: BarParts,
): Node[] => [topUiNode, sideNode, toolNode, bar, foot, free, btnsNode, buildBtn];

/** Returns whether a mode can open. It can't while rewards arrive, a defeat is shown or a popup is pending. */
export const canOpenMode = (): boolean =>
  boardMode(game, Global) === 'normal' &&
  Main.nowIndex === PAGE.battle &&
  !game.gifting &&
  !game.gameOver &&
  !monsters.pauseStage;

/** Returns whether rainbow time is running. In that case, also asks the player to wait for its end. */
export function isRainbowRunning(): boolean {
  if (bottom.rainbowing) tip('彩虹时刻进行中，请结束后编辑!');
  return bottom.rainbowing;
}

/**
 * Makes the build button ignore taps for a moment after a mode has closed, because the player's finger is still at its
 * place.
 */
export function pauseBuildButton(mode: Component): void {
  bottom.addBoxLick = true;
  mode.after(BUILD_PAUSE, () => {
    bottom.addBoxLick = false;
  });
}
