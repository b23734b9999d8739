import type { Door, WindowName } from '../../contracts/windows.ts';
import { tip } from '../../core/tip.ts';
import { eachTick } from '../../engine/component.ts';
import { bottom, Global, game, Main, PlayerInfo } from '../../singletons.ts';
import { Capsule } from '../../ui/capsule.ts';
import { follow, keepPoint } from '../../ui/follow.ts';
import type { RoundButton } from '../../ui/roundButton.ts';
import type { BattlePage } from '../battlePage.ts';

/** Nobody leaves the formation editor, the forge room or a challenge through a side door. */
const shut = (): boolean => Boolean(game.editing || game.paoChanging || Global.tiaozhaning);

/** What a door, or the menu, answers while it can't open for a moment. Nobody learns the game from behind a window. */
function notNow(door?: Door): string | undefined {
  if (PlayerInfo.userData.firstGame) return '新手引导过程中，请稍候!';
  return door === 'tiaozhan' && bottom.rainbowing ? '请先等待彩虹时刻结束' : undefined;
}

/** What the window table says of a door. */
export interface Entrance {
  name: WindowName;
  door?: Door;
  calls?(): boolean;
  note?(): string;
}

/** On the upper edge of an entry, across from its red point. */
const NOTE = { x: -30, y: 34 };

/** A few words about what is behind a button, as long as there are any. */
function keepNote(button: RoundButton, note: () => string): void {
  const capsule = button.add(new Capsule('', { width: 66, height: 34 }));
  capsule.place(NOTE.x, NOTE.y);
  follow(button, note, (text) => {
    capsule.active = text !== '';
    capsule.text = text;
  });
}

/** Lets the buttons of the page and the entries of its menu lead to their windows, and call when something waits there. */
export function connectDoors(page: BattlePage, entrances: readonly Entrance[]): void {
  const { leftMenu, menuBtn } = page;
  const buttons: Record<Door, RoundButton> = { ...page, ...leftMenu.buttons };
  const inMenu: (() => boolean)[] = [];
  for (const { name, door, calls, note } of entrances) {
    if (!door) continue;
    buttons[door].tapped = () => {
      game.hidePaoDetails();
      if (shut()) return;
      const answer = notNow(door);
      if (answer) return tip(answer);
      leftMenu.slideIn('noMusic');
      (Main.open as (name: WindowName) => void)(name);
    };
    if (note) keepNote(buttons[door], note);
    if (!calls) continue;
    // Nothing calls while nobody may come.
    const waits = () => !PlayerInfo.userData.firstGame && calls();
    keepPoint(buttons[door], waits);
    // Rules know nothing of entries that haven't come yet.
    if (leftMenu.isLoud(door)) inMenu.push(() => buttons[door].active && waits());
  }
  menuBtn.tapped = () => {
    game.hidePaoDetails();
    const answer = notNow();
    if (answer) tip(answer);
    else if (leftMenu.isOut) leftMenu.slideIn();
    else leftMenu.slideOut();
  };
  eachTick(menuBtn, () => {
    menuBtn.out = leftMenu.isOut;
  });
  keepPoint(menuBtn, () => inMenu.some((calls) => calls()));
}
