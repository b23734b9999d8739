import { now } from './now.ts';
import { isRecord } from './shape.ts';

/** A period of the player's own while it runs. Damaged ones don't. */
export const ifRunning = <P extends { start: number; end: number }>(period: P | undefined): P | undefined =>
  isRecord(period) && now() >= period.start && now() < period.end ? period : undefined;
