import type { WindowKind, WindowName } from '../../contracts/windows.ts';

/** Whoever opens a window passes what it asks for; the types of the table see to it. */
export type Args = readonly unknown[];
export type Kinds = Readonly<Record<WindowName, WindowKind<readonly never[]>>>;
