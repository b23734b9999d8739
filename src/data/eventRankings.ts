/** A built-in player of the event rankings, and the amount that this player has paid or spent. */
export type Row = readonly [name: string, amount: number];

/** The best players of the payment ranking, first place first. Amounts are in yuan. */
export const BEST_PAYERS: readonly Row[] = [
  ['爆米花守塔', 3308],
  ['小满不着急', 2592],
  ['风里有橘子', 1989],
  ['海边捡贝壳', 1414],
  ['铁皮小邮差', 1064],
  ['云朵搬运工', 846],
  ['一杯热豆浆', 766],
  ['山脚种茶人', 648],
  ['老街修表匠', 546],
  ['阿南的炮台', 416],
  ['慢半拍先生', 348],
  ['星星落满船', 266],
  ['三分糖去冰', 198],
  ['木头敲三下', 163],
  ['土豆排排坐', 68],
];

/**
 * The best players of the spending ranking. Amounts are in diamonds. A player with an hour a day spends about 7,500
 * during a ranking, so the first place takes savings.
 */
export const BEST_SPENDERS: readonly Row[] = [
  ['小满不着急', 10690],
  ['爆米花守塔', 8740],
  ['铁皮小邮差', 7470],
  ['风里有橘子', 6940],
  ['海边捡贝壳', 5700],
  ['一杯热豆浆', 4810],
  ['胖橘在打盹', 3500],
  ['云朵搬运工', 2910],
  ['山脚种茶人', 2600],
  ['慢半拍先生', 2160],
  ['老街修表匠', 1800],
  ['三分糖去冰', 1700],
  ['阿南的炮台', 1400],
  ['楼下李奶奶', 1240],
  ['星星落满船', 1060],
];
