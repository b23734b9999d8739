import type { WindowArgs, WindowName } from '../src/contracts/windows.ts';
import type { Records } from '../src/core/records.ts';
import { PAGE } from '../src/data/pages.ts';
import { after } from '../src/engine/clock.ts';
import type { Node } from '../src/engine/node.ts';
import { bottom, Main } from '../src/singletons.ts';

type Changes<T> = T extends readonly unknown[] ? T : T extends object ? { [Key in keyof T]?: Changes<T[Key]> } : T;
type Opened = { [Name in WindowName]: readonly [window: Name, ...args: WindowArgs<Name>] }[WindowName];

/** A screen of the game: what is different with the saved player, what he has opened, and what he has done there. */
export interface Sample {
  save?: Changes<Partial<Records>>;
  /** The day, for what isn't always there. */
  on?: string;
  /** Things are sold for money, and VIP levels stand in for videos. */
  pays?: boolean;
  page?: keyof typeof PAGE;
  /** A window, and what it is told. */
  open?: Opened | (() => Opened);
  /** What he has tapped, one after the other, as "petWindow/help"; a number is seconds that he waits. */
  taps?: readonly (string | number)[];
  /** What no tap leads to. */
  act?(): void;
}

export type Samples = Readonly<Record<string, Sample>>;

/** Seconds until a page or window stands and can be touched. */
const STANDS = 1.5;

/** Brings the running game to a sample; `tap` is a finger on a node. Tells after how many seconds it stands. */
export function openSample({ page, open, taps = [], act }: Sample, tap: (node: Node) => void): number {
  let at = 0;
  const next = (step: () => void) => {
    after(at, step);
    at += STANDS;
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
    if (typeof path === 'number') at += path;
    else next(() => tap(path.split('/').reduce((node, name) => node.find(name)!, Main.node.parent!)));
  }
  return at;
}
