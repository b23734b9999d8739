import type { MenuEntry } from '../board/game/leftMenu.ts';
import type { Placement } from '../shell/ads/native.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import type { WINDOWS } from '../windows.ts';

/** How a room describes one of its windows. It is made anew each time it opens, and gone when it has closed. */
export interface WindowKind<Args extends readonly unknown[] = []> {
  /** Nothing, where there is nothing to show: whatever waits for the window goes on. */
  make(...args: Args): GameWindow | undefined;
  /** Bundles of its pictures, besides those of the battle page. */
  bundles?: readonly string[];
  /** Waits until nothing else lies over the battle page. */
  waits?: true;
  /** A second one while the first still waits or shows: dropped, or joined with the one that waits. All come otherwise. */
  again?: 'drop' | ((waiting: Args, more: Args) => Args);
  /** Covers the whole screen: the pages beneath are neither drawn nor heard. */
  fills?: true;
  /** The advertising kit may show something while it is open. */
  native?: Placement;
  /** The button of the battle page, or the entry of its menu, that leads to it. */
  door?: Door;
  /** Something waits behind the door: it has a red point. */
  calls?(): boolean;
}

export type Door =
  | MenuEntry
  | 'doubleDamageBtn'
  | 'questBtn'
  | 'doubleSpeedBtn'
  | 'activityBtn'
  | 'formationBtn'
  | 'setBtn'
  | 'autoAddBtn'
  | 'autoComposeBtn'
  | 'fastAddBtn';

type Table = typeof WINDOWS;
export type WindowName = keyof Table;
export type WindowArgs<Name extends WindowName> = Parameters<Table[Name]['make']>;

/** Each open window stands under its name. */
export type OpenWindows = { readonly [Name in WindowName]?: GameWindow };
