import type { BattlePage } from '../battlePage/battlePage.ts';
import type { MenuEntry } from '../battlePage/game/leftMenu.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import type { RoundButton } from '../ui/roundButton.ts';
import type { WINDOWS } from '../windows.ts';

/** Describes a window of a feature. The window is created each time it opens, and destroyed when it has closed. */
export interface WindowKind<Args extends readonly unknown[] = []> {
  /** Creates the window. Returns undefined if there is nothing to show. */
  make(...args: Args): GameWindow | undefined;
  /** The window's code, if it is only loaded when it is needed. */
  code?: { readonly isLoaded: boolean; load(): Promise<void> };
  /** Picture bundles that it needs, besides those of the battle page. */
  bundles?: readonly string[];
  /** Opens only when nothing else covers the battle page. */
  battlePageOnly?: true;
  /** Delay in seconds before its turn, so that the player can see what caused it. */
  delay?: number;
  /** Is ignored while another one of this kind is queued or open. */
  single?: true;
  /** Covers the whole screen: the pages beneath are neither drawn nor heard. */
  fullScreen?: true;
  /** The button on the battle page, or the menu entry, that opens it. */
  button?: WindowButton;
  /** Returns whether that button has a red dot, because something is waiting for the player. */
  hasRedDot?(): boolean;
  /** Returns the text on that button about what comes next. It is hidden if the text is empty. */
  note?(): string;
}

type ButtonsOf<Parts> = { [Name in keyof Parts]: Parts[Name] extends RoundButton ? Name : never }[keyof Parts];

export type WindowButton = MenuEntry | ButtonsOf<BattlePage>;

type Table = typeof WINDOWS;
export type WindowName = keyof Table;
export type WindowArgs<Name extends WindowName> = Parameters<Table[Name]['make']>;

/** The open windows by name. */
export type OpenWindows = { readonly [Name in WindowName]?: GameWindow };
