import type { Records } from '../../core/records.ts';

export interface MigrationContext {
  now: number;
  payGame: boolean;
  /** Test values apply: a fixed account. */
  test: boolean;
}

/** Changes the records in place. Run again, it finds nothing left to do. */
export type Step = (records: Records, context: MigrationContext) => void;
