import type { Battle } from './model.ts';

/** Set bonus of the pet's equipment, 0 for none; it stays away where the pet does. */
export const petSet = ({ env, fight }: Battle): number => (fight?.pet === false ? 0 : env.tzSkill);
