import { lockedText } from '../core/features.ts';
import { tip } from '../core/tip.ts';
import type { Button } from './button.ts';

/** Lets a button lead to the store; below its stage it says from when on it will. */
export function leadToStore(button: Button, go: () => void): void {
  const locked = lockedText('store');
  if (locked) Object.assign(button, { text: locked, icon: '', colour: 'grey' });
  button.tapped = locked ? () => tip(locked) : go;
}
