import type { WindowArgs, WindowName } from '../src/contracts/windows.ts';
import type { Records } from '../src/core/records.ts';
import { PAGE } from '../src/data/pages.ts';
import { after } from '../src/engine/clock.ts';
import type { Node } from '../src/engine/node.ts';
import { bottom, Main } from '../src/singletons.ts';

type DeepPartial<T> = T extends readonly unknown[]
  ? T
  : T extends object
    ? { [Key in keyof T]?: DeepPartial<T[Key]> }
    : T;
type WindowToOpen = { [Name in WindowName]: readonly [window: Name, ...args: WindowArgs<Name>] }[WindowName];

/** A sample screen: changes to the save, the page or window to open, and the taps to make there. */
export interface Sample {
  save?: DeepPartial<Partial<Records>>;
  /** Date and time for the game, for screens that aren't always available. */
  on?: string;
  /** Uses the pay edition, which has purchases and VIP levels instead of videos. */
  pays?: boolean;
  page?: keyof typeof PAGE;
  /** The name of a window, and its arguments. */
  open?: WindowToOpen | (() => WindowToOpen);
  /** Paths of the nodes to tap, one after the other, such as "petWindow/help". A number is a pause in seconds. */
  taps?: readonly (string | number)[];
  /** Runs before `open`, for anything that the other fields can't do. */
  act?(): void;
}

export type Samples = Readonly<Record<string, Sample>>;

/** Seconds between two steps. By then, a page or a window is open and accepts taps. */
const STEP_SECONDS = 1.5;

/** Opens a sample in the running game. `tap` has to tap a node. Returns the seconds until all steps are done. */
export function openSample({ page, open, taps = [], act }: Sample, tap: (node: Node) => void): number {
  let seconds = 0;
  const next = (step: () => void) => {
    after(seconds, step);
    seconds += STEP_SECONDS;
  };
  if (page) next(() => bottom.btnEvent(undefined, PAGE[page]));
  if (act) next(act);
  if (open) {
    next(() => {
      const [window, ...args] = typeof open === 'function' ? open() : open;
      Main.open(window, ...(args as never));
    });
  }
  for (const path of taps) {
    if (typeof path === 'number') seconds += path;
    else next(() => tap(path.split('/').reduce((node, name) => node.find(name)!, Main.node.parent!)));
  }
  return seconds;
}
