import type { Records } from '../../core/records.ts';
import {
  achievements,
  counts,
  firstVisits,
  gold,
  identity,
  petUnlock,
  pvpLevels,
  registration,
  replacedRecords,
  signIn,
  sinceStages,
  stagePair,
  testValues,
  wholeRecords,
} from './account.ts';
import { belongings } from './belongings.ts';
import { firstGame, kinds, research, runes, strongBuilding } from './cannons.ts';
import { edition } from './edition.ts';
import { pieces } from './pieces.ts';
import type { MigrationContext, Step } from './step.ts';

export type { MigrationContext } from './step.ts';

/**
 * The order matters. Steps that recognise an old save by missing fields run before these are filled in. Stages are read
 * before everything that depends on them, and pieces are repaired before other steps read them.
 */
const STEPS: readonly Step[] = [
  identity,
  registration,
  stagePair,
  gold,
  achievements,
  counts,
  pvpLevels,
  firstVisits,
  wholeRecords,
  replacedRecords,
  testValues,
  belongings,
  signIn,
  petUnlock,
  sinceStages,
  edition,
  research,
  runes,
  pieces,
  firstGame,
  strongBuilding,
  kinds,
];

/** Converts loaded records of any version to the current format, without saving them. */
export function migrate(records: Records, context: MigrationContext): void {
  for (const step of STEPS) step(records, context);
}
