import type { WindowKind, WindowName } from '../../contracts/windows.ts';

/** Arguments of a window. Their types are checked where it is opened, with the help of the table in src/windows.ts. */
export type Args = readonly unknown[];
export type Kinds = Readonly<Record<WindowName, WindowKind<readonly never[]>>>;
