/**
 * Builds the privacy policy and the user agreement as titled lists of heading and text. The caller
 * describes what the build sends, sells and shows, and the wording follows from these flags, so
 * they must match what the game really does.
 */
export interface LegalText {
  title: string;
  sections: readonly (readonly [heading: string, text: string])[];
}

const MATCHES = '对战时，您的昵称、编号、段位、路线、技能、皮肤和游戏版本会发给对战服务器和对手，对战结束后不保存。';

/**
 * `services` is both text and switch: an empty string selects the wording for a game without such
 * services. Otherwise it needs its own closing punctuation, because 除此以外 follows it directly.
 */
interface Sent {
  /** Matches are played on a server. */
  matches: boolean;
  /** Text of the operator about any other data that leaves the device. */
  services: string;
  /** Videos come from an advertising service. */
  advertising: boolean;
}

/**
 * With no matches and an empty `services` only 什么也不发送。 remains. Once something is sent, 除此以外，
 * comes before it, so that the sentence doesn't contradict itself.
 */
const sentText = ({ matches, services }: Sent): string => {
  const sent = `${matches ? MATCHES : ''}${services}`;
  return `${sent}${sent && '除此以外，'}什么也不发送。`;
};

export const privacyPolicy = (sent: Sent): LegalText => ({
  title: '隐私政策',
  sections: [
    [
      '一句话',
      sent.matches || sent.services
        ? `您的存档${sent.services ? '' : '只'}保存在您自己的设备上。${sentText(sent)}`
        : '您的游戏数据只保存在您自己的设备上，我们不收集、不上传，也看不到。',
    ],
    [
      '保存什么',
      '为了让您下次接着玩，游戏把进度、设置和您自己起的昵称写入浏览器或打开游戏的应用的本地存储。其中没有您的姓名、电话、位置、通讯录或设备编号。',
    ],
    [
      '发送什么',
      `${sentText(sent)}${sent.services ? '' : '游戏只从它所在的网址下载图片、字体和程序，没有统计，也没有跟踪。'}`,
    ],
    [
      '视频',
      sent.advertising
        ? '领取奖励前播放的视频来自广告平台，平台按它自己的隐私政策处理数据。'
        : '领取奖励前播放的短片是游戏自带的动画，不来自广告平台，也不会记录您看过什么。',
    ],
    [
      '分享',
      '只有当您点击分享时，游戏才会打开系统的分享菜单，或把链接放进剪贴板。发给谁、发不发，由您决定；链接里可能带有您的游戏编号和昵称。',
    ],
    [
      '删除',
      `在设置里重置账号，或者清除本站点（或打开游戏的应用中本游戏）的数据，就会删除全部存档。删除后无法恢复，请先想好。${sent.services && '已经发出的数据，请联系运营方删除。'}`,
    ],
    [
      '未成年人',
      `${sent.services ? '未成年人请先得到监护人的同意。' : '游戏不收集任何人的个人信息，未成年人也一样。'}请在监护人的陪伴下合理安排游戏时间。`,
    ],
  ],
});

/**
 * `as const` keeps this a pair. As a plain array of strings it wouldn't fit the type of a section.
 */
const PAYING = [
  '付费',
  '游戏可以免费玩，标有人民币价格的物品需要付费，买不买由您决定。未成年人付费前，必须先得到监护人的同意。',
] as const;

/** `sells`: some things cost money. `hardForNewPlayers`: some odds are different for new players. */
export const userAgreement = (sells: boolean, hardForNewPlayers: boolean): LegalText => ({
  title: '用户协议',
  sections: [
    ['开始游戏', '点击“开始游戏”，表示您已阅读并同意本协议和隐私政策。如果不同意，关闭页面即可。'],
    ['您可以', '在自己的设备上免费游玩，把游戏分享给朋友，录下画面并发布。'],
    ...(sells ? [PAYING] : []),
    ['请不要', '把游戏改头换面后当作自己的作品发布，或者用它欺骗、伤害他人。'],
    ['存档', '游戏只读取您这台设备上的存档。更换设备、清除数据或使用无痕模式，都会让它消失，我们无法替您找回。'],
    ['虚拟物品', '金币、钻石、炮台等都只在游戏里有用，不能兑换现金，也不能转让。'],
    [
      '概率',
      hardForNewPlayers
        ? '公布了概率的抽取，都按公布的数字进行。新玩家要晚一些才能抽到最稀有的奖励，条件和概率写在一起。'
        : '公布了概率的抽取，都按公布的数字进行，对每一位玩家都一样。',
    ],
    ['责任', '我们尽力让游戏好玩、稳定，但不能保证它永远没有差错。请适度游戏，注意休息。'],
  ],
});
