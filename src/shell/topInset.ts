import { host } from '../host/index.ts';

/** Height of the notch in design units, for a screen of the given height. */
export function topInset(height: number): number {
  return host.system.topInset(height);
}
