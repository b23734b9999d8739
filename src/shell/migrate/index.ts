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
  signIn,
  sinceStages,
  stagePair,
  testValues,
  wholeRecords,
} from './account.ts';
import { belongings } from './belongings.ts';
import { firstGame, kinds, research, runes, strongBuilding } from './cannons.ts';
import { clockHistory } from './clockHistory.ts';
import { edition } from './edition.ts';
import { pieces } from './pieces.ts';
import type { MigrationContext, Step } from './step.ts';

export type { MigrationContext } from './step.ts';

/**
 * In this order: what is missing tells the age of a save before it is filled in, the stages come before whatever hangs
 * on them, the pieces before the boards are judged.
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
  clockHistory,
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

/** Brings loaded records of any age to today's form. Saves nothing. */
export function migrate(records: Records, context: MigrationContext): void {
  for (const step of STEPS) step(records, context);
}
