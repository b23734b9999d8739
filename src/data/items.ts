/*
 * Holds the names, descriptions, rarity and prices of items under the ids from ITEM, and next to
 * them a list of books that is addressed by position. Both tables are plain data, built once when
 * the module loads. Some descriptions take a stage number from FEATURES at that moment, so
 * FEATURES must already be initialized, and an import from there back to this module could break
 * the load order. The number printed is `from - 1`, the last stage to pass before the feature
 * opens: a `from` of 31 would print 30. The goods table reads names from here while it loads as
 * well.
 */
import { FEATURES } from './features.ts';
import { ITEM } from './itemIds.ts';

/**
 * Only the two texts are required. Pet equipment and crystals have nothing else, while a missing
 * `cost` means that the row states no price, as for the heart or the month cards, whose price in
 * yuan comes from their own table. The record type promises a row for every number, so the
 * compiler doesn't notice an id without one. The goods table reads the name of each month card
 * while loading, and would throw there if that row were gone.
 */
interface ItemRow {
  /**
   * Purchase notes for month cards are composed from this name: 月卡 becomes 月卡购买成功，已激活. A change
   * here therefore changes that note too. The merge pack, the lucky tickets and the points have
   * their names written out again in the goods table, so renaming one of those rows leaves its
   * note as it was.
   */
  name: string;
  /**
   * Numbers in these texts are mostly typed by hand and don't follow the other fields. Each row
   * with a `dayXianGou` repeats the limit in words, such as 5 and 每日限购5个 for the fine silver dew,
   * so both have to change together. The same goes for the 99 hearts and the 99 scroll pieces.
   * Only the stage numbers taken from FEATURES adjust themselves. The month cards contain line
   * breaks, which the text needs in order to show its numbered points on separate lines.
   */
  desc: string;
  /** Rarity, which determines the frame. */
  type?: 0 | 1 | 2;
  /** Price in diamonds, unless `costType` names another currency. */
  cost?: number;
  /**
   * Present only on rows that also have a `cost`: the scroll for 100 and the invitation for 5.
   * Without it the same number counts as diamonds, so dropping it from the scroll would turn 100
   * points into 100 diamonds, the price of a hammer. The literal type makes the compiler reject a
   * misspelled currency, and a further currency has to be added here first.
   */
  costType?: '积分';
  /** Daily limit for purchases. */
  dayXianGou?: number;
}

/**
 * Items start at 1000, chests at 2000, pet equipment at 4001 and crystals at 4101; 4201 is the ancient book. The bag
 * has one list for items, one for chests, and one for everything from 4001 on.
 */
export const itemConfig: Readonly<Record<number, ItemRow>> = {
  [ITEM.renameCard]: { name: '改名卡', desc: '可以改一次名，在设置页面里使用', type: 2, cost: 1000 },
  [ITEM.hammer]: {
    name: '玄铁锤',
    desc: '用来重铸炮台，星级越高用得越多，在铸造房-重铸页里使用',
    type: 0,
    cost: 100,
  },
  [ITEM.silverDew]: {
    name: '银仙露',
    desc: '可以洗练一次塔楼副技能，在铸造房-塔楼页里使用',
    type: 0,
    cost: 100,
  },
  [ITEM.fineSilverDew]: {
    name: '高级银仙露',
    desc: '可以洗练一次塔楼副技能，更容易获得高级属性，在铸造房-塔楼页里使用。除神秘商店以外，每日限购5个',
    type: 1,
    cost: 500,
    dayXianGou: 5,
  },
  [ITEM.goldDew]: {
    name: '金仙露',
    desc: '可以洗练一次塔楼主技能，在铸造房-塔楼页里使用',
    type: 0,
    cost: 200,
  },
  [ITEM.fineGoldDew]: {
    name: '高级金仙露',
    desc: '可以洗练一次塔楼主技能，更容易获得高级属性，在铸造房-塔楼页里使用。除神秘商店以外，每日限购5个',
    type: 1,
    cost: 700,
    dayXianGou: 5,
  },
  [ITEM.runeTicket]: { name: '符文券', desc: '可以在符文页抽取一次符文', type: 0, cost: 30 },
  [ITEM.cannonTicket]: { name: '炮台券', desc: '可以在商店抽取一次高阶炮台', type: 0, cost: 40 },
  [ITEM.goldenPill]: {
    name: '宠物金丹',
    desc: '服用后可使宠物蜕变一次，获得新技能。也可用以喂养宠物，增加600饱食度。除神秘商店以外，每日限购4个',
    type: 2,
    cost: 400,
    dayXianGou: 4,
  },
  [ITEM.fragment]: {
    name: '炮台碎片',
    desc: '可以合成、进阶塔楼，在铸造房-塔楼页里使用，铸造房在获得星级炮后开放',
    type: 0,
    cost: 20,
  },
  [ITEM.bread]: {
    name: '宠物面包',
    desc: `喂养宠物，增加宠物50点饱食度，宠物在通过${FEATURES.pet.from - 1}关后解锁。除神秘商店以外，每日限购10个`,
    type: 0,
    cost: 50,
    dayXianGou: 10,
  },
  [ITEM.fineBread]: {
    name: '高级宠物面包',
    desc: `喂养宠物，增加宠物200点饱食度，宠物在通过${FEATURES.pet.from - 1}关后解锁。除神秘商店以外，每日限购5个`,
    type: 1,
    cost: 150,
    dayXianGou: 5,
  },
  [ITEM.doubleGold]: {
    name: '双倍金币卡（1天）',
    desc: '在指定时间内打怪获得的金币翻倍',
    type: 0,
    cost: 800,
  },
  [ITEM.monthCard]: {
    name: '月卡',
    desc: '1，购买后自动使用，持续30天，每天可在商店领取100钻石；\n2，自动开启彩虹时间；\n3，Boss奖励快速领取；\n4，自动打造加快1倍，可与超级月卡叠加。\n注：若玩家更改系统时间导致月卡过期，本游戏概不负责！',
    type: 1,
  },
  [ITEM.heart]: {
    name: '深海之心',
    desc: '凑齐99个深海之心可以合成实力超群的神魔炮，在背包中使用',
    type: 2,
  },
  [ITEM.passCoin]: { name: '战令币', desc: '在战令界面可以兑换礼包', type: 0 },
  [ITEM.passCard]: {
    name: '进阶战令卡',
    desc: `可使战令进阶，并且每日经验上限增加至8000，战令系统在通过${FEATURES.battlePass.from - 1}关后解锁，可在背包中使用或在战令界面点击解锁进阶战令`,
    type: 0,
  },
  [ITEM.washPill]: {
    name: '洗髓丹',
    desc: '宠物服用后可洗髓1次，该功能需要宠物达到40级后解锁。除神秘商店以外，每日限购30个',
    type: 0,
    cost: 60,
    dayXianGou: 30,
  },
  [ITEM.godToken]: { name: '神之信物', desc: '在背包中使用，可以随机兑换一个神炮', type: 2 },
  [ITEM.demonToken]: { name: '魔之信物', desc: '在背包中使用，可以随机兑换一个魔炮', type: 2 },
  [ITEM.luckyTicket]: {
    name: '抽奖券',
    desc: `可以在幸运屋的奖券夺宝里抽奖，不受每日次数限制。幸运屋在通过${FEATURES.luckyHouse.from - 1}关后解锁`,
    type: 0,
  },
  [ITEM.superMonthCard]: {
    name: '超级月卡',
    desc: '1，购买后自动使用，持续30天，每天可在商店领取500钻石；\n2，自动开启彩虹时间；\n3，Boss奖励快速领取；\n4，自动打造加快1倍，可与普通月卡叠加；\n5，自动捕捉飞碟领取奖励。\n注：若玩家更改系统时间导致月卡过期，本游戏概不负责！',
    type: 2,
  },
  [ITEM.points]: {
    name: '活动积分',
    desc: '可在商店和幸运屋兑换抽取各种珍贵物品，通过完成活动任务或领取对战赛季奖励获得',
    type: 0,
  },
  [ITEM.starCard]: { name: '保星卡', desc: '可在巅峰对战失败的时候保住自己的段位和星级不降低', type: 2 },
  [ITEM.matchFragment]: {
    name: '随机对战碎片',
    desc: '可随机获得目前暂未集齐的对战碎片，若已全部集齐，则会兑换成50钻石',
    type: 2,
  },
  [ITEM.matchLessons]: {
    name: '对战经验x200',
    desc: '可供对战等级从1级直升至9级，相当于获胜40局的经验值',
    type: 1,
  },
  [ITEM.wheelTicket]: {
    name: '转盘券',
    desc: '可在转盘活动页面使用，抵扣一次钻石消耗，限活动期间使用',
    type: 1,
  },
  [ITEM.scroll]: {
    name: '突破卷轴',
    desc: '可使星级炮突破限制，大幅强化技能和属性，在强化页面使用',
    type: 2,
    cost: 100,
    costType: '积分',
  },
  [ITEM.matchExperience]: {
    name: '对战经验',
    desc: '当对战经验达到一定值后，就会自动升级对战等级',
    type: 0,
  },
  [ITEM.festivalGift]: {
    name: '节日礼物',
    desc: '节日活动期间，通过完成活动或者击败怪物获得，每日怪物至多掉落100个，打开可以获得各式各样的礼品',
    type: 0,
    cost: 1,
  },
  [ITEM.relicTicket]: {
    name: '上古奖券',
    desc: '可在幸运屋上古禁地中抽取上古晶石，用以升级宠物的奇遇技能，奇遇需要宠物达到60级时解锁',
    type: 1,
    cost: 150,
  },
  [ITEM.relicCrystal]: {
    name: '上古晶石',
    desc: '可在宠物奇遇中升级奇遇技能，需要宠物达到60级时解锁',
    type: 0,
    cost: 100,
  },
  [ITEM.gemShard]: {
    name: '宝石碎片',
    desc: '可提升星级炮的天赋等级，需要星级炮先达到5星，在强化页面使用',
    type: 0,
    cost: 50,
  },
  [ITEM.key]: { name: '钥匙', desc: '免费次数用完后，挑战试练塔需要消耗钥匙', type: 0, cost: 50 },
  [ITEM.scrollPiece]: {
    name: '卷轴残卷',
    desc: '可合成突破卷轴，集齐99个后在背包中点击合成',
    type: 0,
    cost: 50,
  },
  [ITEM.wishStone]: {
    name: '许愿石',
    desc: '集齐一定数量后可在神魔许愿活动中兑换神魔炮，若活动过期，可在下一期活动中继续使用',
    type: 2,
    cost: 200,
  },
  [ITEM.juniorLetter]: {
    name: '初级悬赏令',
    desc: '可以获得一个2星悬赏任务，在悬赏任务页面使用',
    type: 0,
    cost: 100,
  },
  [ITEM.seniorLetter]: {
    name: '高级悬赏令',
    desc: '可以获得一个4星悬赏任务，在悬赏任务页面使用',
    type: 1,
    cost: 200,
  },
  [ITEM.invitation]: {
    name: '邀请函',
    desc: '可在魔王挑战页面使用，每天可免费挑战一次',
    type: 1,
    cost: 5,
    costType: '积分',
  },
  [ITEM.randomBook]: {
    name: '随机古书残卷',
    desc: '使用后可以随机获得一本古书残卷，星级炮可以通过古书残卷来获得法球',
    type: 2,
    cost: 500,
  },
  [ITEM.exclusiveStone]: {
    name: '专属石',
    desc: '集齐一定数量，可在PVP对战页面合成强大的专属炮台',
    type: 2,
    cost: 500,
  },
  [ITEM.goldChest]: { name: '金币宝箱', desc: '可以随机开出大量金币，价值20~100钻', type: 1 },
  [ITEM.silverPassChest]: { name: '战令银箱', desc: '可以随机开出1～5个战令币', type: 1 },
  [ITEM.goldPassChest]: { name: '战令金箱', desc: '可以随机开出5～10个战令币', type: 1 },
  [ITEM.mergePack]: {
    name: '合成室礼包（超值）',
    desc: '购买后合成室科技直接升到10级，即购买后合成室扩充到22个，彩虹时间下打造更顺滑哦～',
    type: 2,
  },
  [ITEM.collar]: { name: '宠物项圈', desc: '提升暴击率和暴击伤害' },
  [ITEM.helmet]: { name: '宠物头盔', desc: '降低攻击间隔' },
  [ITEM.bracelet]: { name: '宠物手镯', desc: '攻击指定对象时基础伤害翻倍' },
  [ITEM.soulCrystal]: { name: '灵魂晶体', desc: '炮台装备，增加穿透属性' },
  [ITEM.focusCrystal]: { name: '专注晶体', desc: '炮台装备，增加命中属性' },
  [ITEM.powerCrystal]: { name: '力量晶体', desc: '炮台装备，增加伤害属性' },
  [ITEM.luckCrystal]: { name: '幸运晶体', desc: '炮台装备，增加爆伤属性' },
  [ITEM.book]: { name: '古书残卷', desc: '星级炮可以通过古书残卷来获得法球', type: 2 },
};

/** Kinds of ancient books, and of the orbs that cannons learn from them: 0 to 5 are light, 6 to 11 are shadow. */
export const bookConfig: readonly { name: string; desc: string }[] = [
  { name: '九尾', desc: '光属性，伤害与炮台初始伤害相同（在光、神炮上时翻倍），每增加一个法球所有法球伤害增加1倍' },
  {
    name: '苍龙',
    desc: '光属性，伤害与炮台初始伤害相同（在光、神炮上时翻倍），对异常状态的怪物额外追加（1.5*法球数）倍伤害',
  },
  { name: '麒麟', desc: '光属性，伤害与炮台初始伤害相同（在光、神炮上时翻倍），接触到的怪物减速40%，持续3秒' },
  { name: '巨鲸', desc: '光属性，伤害与炮台初始伤害相同（在光、神炮上时翻倍），击中目标将会减少目标1%的回血效果' },
  { name: '黑豹', desc: '光属性，伤害与炮台初始伤害相同（在光、神炮上时翻倍），空转时会积攒伤害，空转1圈提升20%伤害' },
  {
    name: '炎马',
    desc: '光属性，伤害与炮台初始伤害相同（在光、神炮上时翻倍），每颗法球每接触一次怪物，所有法球伤害提升5%,最高可提升到200%*法球数',
  },
  { name: '灵鹤', desc: '暗属性，伤害与炮台初始伤害相同（在暗、魔炮上时翻倍），每增加一个法球所有法球伤害增加1倍' },
  {
    name: '白虎',
    desc: '暗属性，伤害与炮台初始伤害相同（在暗、魔炮上时翻倍），对异常状态的怪物额外追加（1.5*法球数）倍伤害',
  },
  { name: '灵蛇', desc: '暗属性，伤害与炮台初始伤害相同（在暗、魔炮上时翻倍），接触到的怪物减速40%，持续3秒' },
  { name: '火凤', desc: '暗属性，伤害与炮台初始伤害相同（在暗、魔炮上时翻倍），击中目标将会减少目标1%的回血效果' },
  { name: '金刚', desc: '暗属性，伤害与炮台初始伤害相同（在暗、魔炮上时翻倍），空转时会积攒伤害，空转1圈提升20%伤害' },
  {
    name: '贪狼',
    desc: '暗属性，伤害与炮台初始伤害相同（在暗、魔炮上时翻倍），每颗法球每接触一次怪物，所有法球伤害提升5%,最高可提升到200%*法球数',
  },
];
