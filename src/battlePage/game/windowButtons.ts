import type { WindowButton, WindowName } from '../../contracts/windows.ts';
import { tip } from '../../core/tip.ts';
import { eachTick } from '../../engine/component.ts';
import { bottom, Global, game, Main, PlayerInfo } from '../../singletons.ts';
import { Capsule } from '../../ui/capsule.ts';
import type { RoundButton } from '../../ui/roundButton.ts';
import { bindRedDot, watchRecords } from '../../ui/watchRecords.ts';
import type { BattlePage } from '../battlePage.ts';

/** Returns whether the buttons do nothing, because the formation editor, the forge or a Fun Challenge is open. */
const areButtonsDisabled = (): boolean => Boolean(game.editing || game.paoChanging || Global.tiaozhaning);

/**
 * Returns the message for a button that can't open its window at the moment, or for the menu if there is no button. In
 * the first tutorial nothing can be opened.
 */
function blockedReason(button?: WindowButton): string | undefined {
  if (PlayerInfo.userData.firstGame) return '新手引导过程中，请稍候!';
  return button === 'tiaozhan' && bottom.rainbowing ? '请先等待彩虹时刻结束' : undefined;
}

/** The entry of a window in the window table: its name, its button, the condition for a red dot, and a note. */
export interface WindowEntry {
  name: WindowName;
  button?: WindowButton;
  hasRedDot?(): boolean;
  note?(): string;
}

/** Position of a note at the upper edge of a button, opposite the red dot. */
const NOTE = { x: -30, y: 34 };

/** Shows a short note on a button while its text isn't empty. */
function showNote(button: RoundButton, note: () => string): void {
  const capsule = button.add(new Capsule('', { width: 66, height: 34 }));
  capsule.place(NOTE.x, NOTE.y);
  watchRecords(button, note, (text) => {
    capsule.active = text !== '';
    capsule.text = text;
  });
}

/** Connects the buttons of the page and of its menu with their windows, and shows red dots on them. */
export function connectWindowButtons(page: BattlePage, entries: readonly WindowEntry[]): void {
  const { leftMenu, menuBtn } = page;
  const buttons: Record<WindowButton, RoundButton> = { ...page, ...leftMenu.buttons };
  const menuRedDots: (() => boolean)[] = [];
  for (const { name, button, hasRedDot, note } of entries) {
    if (!button) continue;
    buttons[button].tapped = () => {
      game.hidePaoDetails();
      if (areButtonsDisabled()) return;
      const reason = blockedReason(button);
      if (reason) return tip(reason);
      leftMenu.slideIn('noMusic');
      (Main.open as (name: WindowName) => void)(name);
    };
    if (note) showNote(buttons[button], note);
    if (!hasRedDot) continue;
    // No red dots in the first tutorial, because the buttons can't be used yet.
    const isDue = () => !PlayerInfo.userData.firstGame && hasRedDot();
    bindRedDot(buttons[button], isDue);
    // The conditions don't check whether the entry is unlocked, so check whether its button is visible.
    if (leftMenu.repeatsRedDot(button)) menuRedDots.push(() => buttons[button].active && isDue());
  }
  menuBtn.tapped = () => {
    game.hidePaoDetails();
    const reason = blockedReason();
    if (reason) tip(reason);
    else if (leftMenu.isOut) leftMenu.slideIn();
    else leftMenu.slideOut();
  };
  eachTick(menuBtn, () => {
    menuBtn.out = leftMenu.isOut;
  });
  bindRedDot(menuBtn, () => menuRedDots.some((isDue) => isDue()));
}
