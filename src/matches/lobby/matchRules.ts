import { matchesHaveServer } from '../../settings.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { type Paragraphs, TextPopup } from '../../ui/textPopup.ts';

const ONLINE_MATCHING = '全区全服统一匹配，优先寻找段位相近的对手；暂时没有合适的对手时，由电脑应战。';

const matchTexts = (): Paragraphs => [
  ['【匹配机制】', matchesHaveServer() ? ONLINE_MATCHING : '对手由电脑扮演。'],
  [
    '【对战玩法】',
    `下方是我方战场，上方是对方战场。
每消灭一个自己战场的怪物，就会给对方增加两个库存。
库存会自动进入战场；库存超过50时，每5个会合成一个BOSS。
怪物到达终点会扣除血量。
击杀怪物可获得银币，银币用来升级科技、增加炮台和更换炮台。
点击炮台，或长按技能和科技，可以查看详情。
免费增加的炮台不会出现专属炮台。`,
  ],
  [
    '【胜负说明】',
    '血量归零，或战场上的怪物过多，即为失败。\n时间结束时依次比较血量、怪物数量、库存和银币，较优的一方获胜。',
  ],
  [
    '【段位说明】',
    `段位依次为青铜、白银、铂金、钻石、大师、王者。
获胜增加一颗星，失败减少一颗星，保星卡可以挽回失去的星。
王者段位的星数没有上限，排名前20的玩家为“最强王者”。
每月按段位发放赛季奖励。`,
  ],
  ['【等级说明】', '每次获胜获得5点对战经验。提升等级可以解锁科技槽，并获得技能和科技碎片宝箱。'],
  ['【战前准备】', '开战前请布置好战场路线，并选择主动技能和被动科技。\n碎片可以在幸运屋和商店兑换中获得。'],
];

const SEASON: Paragraphs = [
  [
    '【赛季说明】',
    `每个自然月为一个赛季，每月1日结算。
结算后段位重置，并按上赛季的段位发放奖励，请在赛季奖励页领取。
赛季规则可能会随赛季调整。`,
  ],
];

export const matchRules = (about: 'match' | 'season'): GameWindow =>
  about === 'season' ? new TextPopup('赛季说明', SEASON, 27) : new TextPopup('对战说明', matchTexts());
