import { now } from './now.ts';
import { isRecord } from './shape.ts';

/** In ms. */
export interface Period {
  start: number;
  end: number;
}

/** A period of the player's own while it runs. Damaged ones don't. */
export const ifRunning = <P extends Period>(period: P | undefined): P | undefined =>
  isRecord(period) && now() >= period.start && now() < period.end ? period : undefined;
