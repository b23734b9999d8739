import type { Bundle } from '../bundle.ts';
import { effects, field, monsters } from './battle.ts';
import { cannons } from './cannons.ts';
import { items } from './items.ts';
import { pages, widgets } from './widgets.ts';

/** All that the battle page and its popups show. */
export const gameBundle = (): Bundle => ({
  ...cannons(),
  ...field(),
  ...monsters(),
  ...effects(),
  ...items(),
  ...widgets(),
  ...pages(),
});
