export const zhanlingQuest = {
  kill: { name: '击杀怪物', need: 100 },
  /** Minutes; the counter holds seconds. */
  online: { name: '在线', need: 10 },
  stage: { name: '成功闯关', need: 10 },
  compose: { name: '合成炮台', need: 50 },
  rainbow: { name: '开启彩虹模式', need: 2 },
  lvUp: { name: '升级炮台', need: 50 },
} as const;

const PACK_CHANCES = [0.01898, 0.32, 0.62, 0.8, 0.9, 1];

/** What the pass's coins buy, with the number of exchanges a month. */
export const zhanlingDuihuanConfig = {
  zhuque: {
    name: '朱雀礼包',
    need: 10,
    limite: 100,
    gift: [1015, 2001, 1008, 1016, 1003, 1005],
    num: [2, 1, 1, 10, 1, 1],
    per: PACK_CHANCES,
  },
  xuanwu: {
    name: '玄武礼包',
    need: 10,
    limite: 50,
    gift: [1002, 2001, 1007, 1016, 1003, 1005],
    num: [40, 1, 1, 10, 1, 1],
    per: PACK_CHANCES,
  },
  qinglong: {
    name: '青龙礼包',
    need: 10,
    limite: 50,
    gift: [1006, 2001, 1007, 1016, 1003, 1005],
    num: [10, 1, 1, 10, 1, 1],
    per: PACK_CHANCES,
  },
  baihu: {
    name: '白虎礼包',
    need: 10,
    limite: 50,
    gift: [1004, 2001, 1008, 1016, 1003, 1005],
    num: [20, 1, 1, 10, 1, 1],
    per: PACK_CHANCES,
  },
  1002: { name: '玄铁锤', need: 20, limite: 10, gift: [1002], num: [1], per: [1] },
  1003: { name: '银仙露', need: 20, limite: 10, gift: [1003], num: [1], per: [1] },
  1005: { name: '金仙露', need: 40, limite: 10, gift: [1005], num: [1], per: [1] },
};
