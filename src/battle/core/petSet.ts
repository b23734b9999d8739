import type { Battle } from './model.ts';

/** Returns the active set bonus of the pet equipment; 0 for none, and in fights without the pet. */
export const petSet = ({ env, fight }: Battle): number => (fight?.pet === false ? 0 : env.tzSkill);
