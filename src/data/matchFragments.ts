/** What fragments win for matches, by id: its name, and how many it takes. What is missing here everybody has. */
export type FragmentTable = Readonly<Record<number, readonly [name: string, need: number]>>;

export const skillFragments: FragmentTable = {
  1: ['骚扰', 30],
  5: ['陷害', 25],
  6: ['招募', 50],
  7: ['煽动', 50],
  8: ['猬甲', 25],
  9: ['节流', 50],
  10: ['净化', 50],
  11: ['践踏', 75],
  12: ['鼓舞', 50],
  13: ['治疗', 25],
  14: ['守城', 50],
  15: ['均富', 50],
  16: ['暴富', 100],
  17: ['响指', 100],
  18: ['聚灵', 75],
  19: ['打工', 50],
  20: ['集结', 25],
  21: ['压价', 25],
  22: ['龙威', 75],
  23: ['梦回', 50],
  24: ['陷阱', 25],
  25: ['合纵', 100],
  26: ['沉默', 50],
  27: ['篡改', 50],
  28: ['毒经', 100],
};

export const techFragments: FragmentTable = {
  1: ['强化', 30],
  5: ['急速', 25],
  6: ['分裂', 100],
  7: ['理智', 25],
  8: ['贪财', 25],
  9: ['重击', 75],
  10: ['致命', 100],
  11: ['狂怒', 25],
  12: ['异变', 100],
  13: ['炸裂', 100],
  14: ['逐日', 50],
  15: ['雾霾', 50],
  16: ['迟钝', 50],
  17: ['火枪', 100],
  18: ['猎杀', 100],
  19: ['毒伤', 50],
  20: ['减速', 50],
  21: ['补偿', 50],
  22: ['愤舞', 50],
  23: ['坠铭', 50],
  24: ['专注', 100],
};

/** By the id under which fragments are given: skills from 8001 on, technologies from 9001 on. */
export const fragmentName = (id: number): string | undefined =>
  (id > 9000 ? techFragments : skillFragments)[id % 1000]?.[0];
