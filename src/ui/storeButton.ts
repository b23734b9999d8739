import { lockedText } from '../core/features.ts';
import { tip } from '../core/tip.ts';
import type { Button } from './button.ts';

/** Makes a button lead to the store. While the store is locked, the button says which stage unlocks it. */
export function setUpStoreButton(button: Button, openStore: () => void): void {
  const locked = lockedText('store');
  if (locked) Object.assign(button, { text: locked, icon: '', colour: 'grey' });
  button.tapped = locked ? () => tip(locked) : openStore;
}
