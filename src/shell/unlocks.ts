import { Stone } from '../singletons.ts';

/** A new best stage may open features. Their popups come with their screens; runes open at once. */
export function checkUnlock(): void {
  Stone?.checkUnlock();
}
