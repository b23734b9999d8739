import { dialogs } from './dialogs.ts';
import { events } from './events.ts';
import { growth } from './growth.ts';
import { matches } from './matches.ts';
import { modes } from './modes.ts';
import { pets } from './pets.ts';
import { rewards } from './rewards.ts';
import type { Samples } from './sample.ts';
import { store } from './store.ts';
import { widgets } from './widgets.ts';

/** All sample screens by name. */
export const SAMPLES: Samples = {
  ...dialogs,
  ...rewards,
  ...growth,
  ...store,
  ...events,
  ...pets,
  ...modes,
  ...matches,
  ...widgets,
};
