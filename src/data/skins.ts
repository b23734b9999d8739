import type { SkinKind } from '../core/records.ts';

interface Skin {
  name: string;
  price: number;
  /** Sold for points. Where players can't earn any, the price is in diamonds, `PER_POINT` for each point. */
  points?: true;
  /** VIP level that the player needs in the pay edition. */
  vip?: number;
}

const skins = (...rows: [name: string, price: number, vip?: number][]): Skin[] =>
  rows.map(([name, price, vip], at) => (at < 3 ? { name, price, vip } : { name, price, vip, points: true }));

/** Skins of the background and the battlefield. Everybody owns the first one of each kind. */
export const SKINS: Readonly<Record<SkinKind, readonly Skin[]>> = {
  bg: skins(['生命之蓝', 0], ['品质红木', 2588], ['霓虹之夜', 2588], ['冰天雪地', 258], ['周年庆典', 258]),
  fk: skins(['平平无奇', 0], ['休闲桌游', 2588], ['纸醉金迷', 2588], ['千里冰封', 258], ['巨石文明', 258]),
  road: skins(['平凡之路', 0], ['峰回路转', 2588], ['叱咤风云', 2588], ['如履薄冰', 388], ['复古小径', 388]),
  stone: skins(['生机盎然', 0], ['经典对弈', 1288], ['游戏人生', 1288], ['冰雪童趣', 128], ['招财进宝', 128]),
};

export const PER_POINT = 10;

/** A week in which the winter skins cost half. `from` and `until` are in ms. */
export const WINTER_SALE = { skin: 3, from: 1640275200000, until: 1640880000000 };
