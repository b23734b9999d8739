import type { RuneRow } from '../contracts/services.ts';

/** `num` is the bonus of each level. An empty `maxLv` means no limit. Types: 0 battle, 1 idle, 2 salary. */
export const stoneType: readonly RuneRow[] = [
  { id: '0', name: '鼓舞', desc: '所有炮暴击伤害提升', num: '10', numType: '%', maxLv: '', type: '0' },
  { id: '1', name: '振奋', desc: '光明、神炮暴击伤害提升', num: '20', numType: '%', maxLv: '', type: '0' },
  { id: '2', name: '入魔', desc: '暗影、魔炮暴击伤害提升', num: '20', numType: '%', maxLv: '', type: '0' },
  { id: '3', name: '动员', desc: '所有炮攻击力提升', num: '25', numType: '%', maxLv: '', type: '0' },
  { id: '4', name: '力量', desc: '光明、神炮攻击力提升', num: '50', numType: '%', maxLv: '', type: '0' },
  { id: '5', name: '复仇', desc: '暗影、魔炮攻击力提升', num: '50', numType: '%', maxLv: '', type: '0' },
  { id: '6', name: '敏捷', desc: '所有炮攻击间隔减少', num: '0.05', numType: '秒', maxLv: '16', type: '0' },
  { id: '7', name: '愤怒', desc: '所有炮暴击率提升', num: '1', numType: '%', maxLv: '90', type: '0' },
  { id: '8', name: '宝石收藏家', desc: '俸禄中的钻石数量提升', num: '50', numType: '%', maxLv: '30', type: '2' },
  { id: '9', name: '金币收藏家', desc: '俸禄中的金币数量提升', num: '10', numType: '%', maxLv: '30', type: '2' },
  { id: '10', name: '水晶收藏家', desc: '俸禄中的水晶数量提升', num: '50', numType: '%', maxLv: '30', type: '2' },
  { id: '11', name: '金币机器人', desc: '离线金币收益提升', num: '10', numType: '%', maxLv: '30', type: '2' },
  { id: '12', name: '掠夺', desc: '金币掉落量提升', num: '50', numType: '%', maxLv: '30', type: '2' },
  { id: '13', name: '彩虹', desc: '彩虹时间提升', num: '2', numType: '秒', maxLv: '25', type: '1' },
  { id: '14', name: '放置合成', desc: '放置合成的时间减少', num: '1', numType: '秒', maxLv: '19', type: '1' },
  { id: '15', name: '放置打造', desc: '放置打造的时间减少', num: '1', numType: '秒', maxLv: '19', type: '1' },
  { id: '16', name: 'UFO', desc: '出现间隔减少', num: '10', numType: '秒', maxLv: '30', type: '1' },
];
