import { random } from '../core/chance.ts';

/** Default texts for shared messages, chosen at random. */
const SHARE_TEXTS = [
  '升级科技，合成炮台，挑战无尽关卡！',
  '发动智商，打造属于你的最强阵容',
  '一大波萌萌哒怪物正在来袭。。。。',
  '两门小炮合成一门大炮，那十门呢？来算算看！',
  '塔防简单无趣？这款合成Q版塔防让你大吃一惊！',
  '这塔防游戏，把我女朋友逼急了。',
  '本来只想守一波，抬头一看，茶都放凉了。',
  '全新硬核塔防游戏，你能守住几波？',
  '一起忘掉压力，享受塔防生存冒险游戏吧！',
  '塔防新玩法，烧脑策略，你能守住几波进攻？ 热门的单机游戏',
  '路自己摆，炮自己合，怪物自己送上门！',
];

export const randomShareText = (): string => SHARE_TEXTS[Math.floor(SHARE_TEXTS.length * random())];

/** Default picture for shared messages. */
export const SHARE_PICTURE = 'share.png';
