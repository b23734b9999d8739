import type { Reason } from '../core/events.ts';

/** What has decided a match, said of whoever has lost it. */
export const REASONS: Readonly<Record<Reason, string>> = {
  arrive: '城堡被攻破',
  lastTime: '场上怪物过多',
  renshu: '认输',
  hp: '时间到，血量较少',
  monsters: '时间到，怪物较多',
  stock: '时间到，库存较多',
  silver: '时间到，银币较少',
  tie: '时间到，不分胜负，先手判负',
};
