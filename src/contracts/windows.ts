import type { BattlePage } from '../board/battlePage.ts';
import type { MenuEntry } from '../board/game/leftMenu.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import type { RoundButton } from '../ui/roundButton.ts';
import type { WINDOWS } from '../windows.ts';

/** How a room describes one of its windows. It is made anew each time it opens, and gone when it has closed. */
export interface WindowKind<Args extends readonly unknown[] = []> {
  /** Nothing, where there is nothing to show: whatever waits for the window goes on. */
  make(...args: Args): GameWindow | undefined;
  /** Its code comes when it is first asked for. */
  code?: { readonly there: boolean; load(): Promise<void> };
  /** Bundles of its pictures, besides those of the battle page. */
  bundles?: readonly string[];
  /** Waits until nothing else lies over the battle page. */
  waits?: true;
  /** Seconds that it leaves to what has brought it, before its turn comes. */
  after?: number;
  /** A second one has nothing new to say while the first still waits or shows. */
  single?: true;
  /** Covers the whole screen: the pages beneath are neither drawn nor heard. */
  fills?: true;
  /** The button of the battle page, or the entry of its menu, that leads to it. */
  door?: Door;
  /** Something waits behind the door: it has a red point. */
  calls?(): boolean;
  /** The door itself says a word about what comes next; an empty one isn't shown. */
  note?(): string;
}

type ButtonsOf<Parts> = { [Name in keyof Parts]: Parts[Name] extends RoundButton ? Name : never }[keyof Parts];

export type Door = MenuEntry | ButtonsOf<BattlePage>;

type Table = typeof WINDOWS;
export type WindowName = keyof Table;
export type WindowArgs<Name extends WindowName> = Parameters<Table[Name]['make']>;

/** Each open window stands under its name. */
export type OpenWindows = { readonly [Name in WindowName]?: GameWindow };
