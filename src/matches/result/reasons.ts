import type { Reason } from '../core/events.ts';

/** Texts that explain the result of a match, for the name of the side that has lost. */
export const REASONS: Readonly<Record<Reason, (loser: string) => string>> = {
  arrive: (loser) => `${loser}城堡被攻破`,
  lastTime: (loser) => `${loser}怪物过多`,
  renshu: (loser) => `${loser}认输`,
  hp: (loser) => `时间到，${loser}血量较少`,
  monsters: (loser) => `时间到，${loser}怪物较多`,
  stock: (loser) => `时间到，${loser}库存较多`,
  silver: (loser) => `时间到，${loser}银币较少`,
  tie: (loser) => `时间到，双方打平，判${loser}负`,
};
