import type { SkinKind } from '../core/records.ts';

interface Skin {
  name: string;
  price: number;
  /** Sold for points; where there are none to earn, for diamonds at `PER_POINT` each. */
  points?: true;
  /** Sold from this VIP level on, where there are any. */
  vip?: number;
}

const skins = (...rows: [name: string, price: number, vip?: number][]): Skin[] =>
  rows.map(([name, price, vip], at) => (at < 3 ? { name, price, vip } : { name, price, vip, points: true }));

/** The looks of the field; the first of each kind is everybody's. */
export const SKINS: Readonly<Record<SkinKind, readonly Skin[]>> = {
  bg: skins(['生命之蓝', 0], ['品质红木', 2588], ['霓虹之夜', 2588], ['冰天雪地', 258], ['周年庆典', 258]),
  fk: skins(['平平无奇', 0], ['休闲桌游', 2588], ['纸醉金迷', 2588], ['千里冰封', 258], ['巨石文明', 258]),
  road: skins(['平凡之路', 0], ['峰回路转', 2588], ['叱咤风云', 2588], ['如履薄冰', 388], ['复古小径', 388]),
  stone: skins(['生机盎然', 0], ['经典对弈', 1288], ['游戏人生', 1288], ['冰雪童趣', 128], ['招财进宝', 128]),
};

export const PER_POINT = 10;

/** For one week the winter skins cost half. */
export const WINTER_SALE = { skin: 3, from: 1640275200000, until: 1640880000000 };
