import { newDay as battlePage } from './battlePage/newDay.ts';
import { newDay as events } from './events/newDay.ts';
import { newDay as growth } from './growth/newDay.ts';
import { newDay as matches } from './matches/newDay.ts';
import { newDay as modes } from './modes/newDay.ts';
import { newDay as pets } from './pets/newDay.ts';
import { newDay as rewards } from './rewards/newDay.ts';
import { newDay as quests } from './rewards/quests/questRules.ts';
import { newDay as shell } from './shell/newDay.ts';
import { newDay as store } from './store/newDay.ts';

/** Daily resets of all features, in this order. They run at midnight, or when the game starts on a new day. */
export const NEW_DAY = [shell, battlePage, modes, events, store, matches, growth, pets, quests, rewards];
