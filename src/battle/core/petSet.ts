import type { BattleEnv } from './model.ts';

/** Set bonus of the pet's equipment, 0 for none; it does not reach into the trial tower. */
export const petSet = ({ tzSkill, trial }: BattleEnv): number => (trial?.running && trial.type === 'slt' ? 0 : tzSkill);
