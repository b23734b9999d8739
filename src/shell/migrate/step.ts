import type { Records } from '../../core/records.ts';

export interface MigrationContext {
  now: number;
  payGame: boolean;
  /** The build has test values, so it uses a fixed account. */
  test: boolean;
}

/** Changes the records in place. Running it again must not change anything. */
export type Step = (records: Records, context: MigrationContext) => void;
