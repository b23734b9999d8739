import type { Records } from '../../core/records.ts';

export interface MigrationContext {
  now: number;
  payGame: boolean;
  /** Test values are on, so the account is a fixed one. */
  test: boolean;
}

/** Changes the records in place. Running it again must not change anything. */
export type Step = (records: Records, context: MigrationContext) => void;
