import { settings } from '../settings.ts';
import type { HostName } from './bridge.ts';
import type { Host } from './host.ts';

/** Ways to share that only the page around the game knows; they lead through a service. */
export type PageShare = 'wxPay' | '4399' | 'yinfan' | 'lx';

/** What one channel may have otherwise than the next. Rooms ask for this, never for a channel's name. */
export interface Channel {
  /** What services hear in place of the number that the page names. */
  number?: string;
  /** Monsters are faster, and have more hit points from stage 16 on. */
  toughMonsters: boolean;
  /** Young accounts that have paid little fight in a hard mode, and odds differ: `core/youth.ts` says whose. */
  hardYouth: boolean;
  /** All gold that hangs on the stage is halved. */
  halfGold: boolean;
  /** Diamonds and crystals of UFOs are halved. */
  halfUfos: boolean;
  /** Diamonds of a rank's salary, and crystals for each of its shares. */
  salary: number;
  /** Players hear from time to time how many they have passed. */
  tellsPlace: boolean;
  /** It has a leaderboard of its own, which hears of every player at each look at the ranking. */
  leaderboard: boolean;
  /** Points for statistics are told. */
  points: boolean;
  /** A copy of the save leaves as soon as the first stage is passed. */
  firstCopy: boolean;
  /** The first new name costs nothing. */
  freeName: boolean;
  /** Players may give themselves names. */
  renames: boolean;
  /** They see their own number. */
  tellsNumber: boolean;
  /** So many videos a day: when they are used up, there are none before tomorrow. */
  dailyVideos: boolean;
  /** Help after a defeat is there without a video, too. */
  freeHelp: boolean;
  /** Whoever comes back is offered a way to the game from the desktop. */
  desktop: boolean;
  /** An agent of the channel has a code to follow the game, a page for its best customers, and a menu to share. */
  agent: boolean;
  /** The table of VIP levels. */
  vip: 'usual' | 'early';
  /** The first payment of a day brings two cannons. */
  dailyCannons: boolean;
  /** Something can be bought. */
  sells: boolean;
  /** A mark that the page has once the player has logged in; until then it takes no order. */
  login?: string;
  /** The page names the ways to pay; while it names none, nothing can be ordered. */
  namesPayments: boolean;
  /** The page has people to write to. */
  service: boolean;
  /** Whoever has paid in vain finds the operator's own address beside the VIP levels. */
  support: boolean;
  /** What it takes, in yuan, instead of prices that it doesn't know. */
  prices: Readonly<Record<number, number>>;
  /** Diamonds for 1 yuan. */
  tinyPack: boolean;
  /** Diamonds for 12 yuan. */
  smallPack: boolean;
  /** The store is open from the first stage on. */
  earlyStore: boolean;
  /** The host's own advertising, on which the game lives there. */
  ads: 'none' | 'banner' | 'all';
  /** Interstitials show until something is bought. */
  interstitials: boolean;
  /** The host's own way where absent, and as long as nobody has put a service for this one in. */
  shareBy?: PageShare;
  /** Where nothing tells of a share but the player's return, he must have been away for so many ms. */
  shareTime: number;
}

const USUAL: Channel = {
  toughMonsters: false,
  hardYouth: false,
  halfGold: false,
  halfUfos: false,
  salary: 20,
  tellsPlace: false,
  leaderboard: false,
  points: true,
  firstCopy: true,
  freeName: true,
  renames: true,
  tellsNumber: true,
  dailyVideos: false,
  freeHelp: false,
  desktop: false,
  agent: false,
  vip: 'usual',
  dailyCannons: false,
  sells: true,
  namesPayments: false,
  service: false,
  support: false,
  prices: {},
  tinyPack: true,
  smallPack: false,
  earlyStore: false,
  ads: 'none',
  interstitials: false,
  shareTime: 2500,
};

/** A row fits where everything holds that it names. */
interface Row {
  hosts?: readonly HostName[];
  ios?: boolean;
  /** Globals that the page around the game carries, or channel numbers: one of them is enough. */
  marks?: readonly string[];
  /** One more mark that must be there. */
  also?: string;
  differs: Partial<Channel>;
}

/** All rows that fit count, the later ones over the earlier. */
const ROWS: readonly Row[] = [
  { marks: ['gamexiao7', 'XYOUXI_SDK', 'xjygame', '4771', '2267'], differs: { toughMonsters: true } },
  { marks: ['XYOUXI_SDK', 'xjygame', '1362', '4010', '4771', '2267'], differs: { hardYouth: true } },
  { marks: ['xjygame'], differs: { halfGold: true, halfUfos: true, salary: 12, freeName: false } },
  { marks: ['gamexiao7', 'wxPay'], differs: { tellsPlace: true } },
  { marks: ['4399'], differs: { leaderboard: true, points: false } },
  { marks: ['XYOUXI_SDK', '4771', '2267'], differs: { firstCopy: false } },
  { marks: ['gamexiao7'], differs: { vip: 'early', dailyCannons: true } },

  { marks: ['HORTOR_AGENT'], differs: { agent: true } },
  { marks: ['qqShenhe'], differs: { renames: false } },
  { marks: ['4399'], differs: { tellsNumber: false, dailyVideos: true } },
  { hosts: ['quick'], differs: { freeHelp: true } },
  { hosts: ['quick'], marks: ['oppo_payGame'], differs: { desktop: true } },
  { hosts: ['swan'], ios: false, differs: { desktop: true } },

  { hosts: ['bilibili', 'wx', 'tt'], differs: { prices: { 348: 328 } } },
  { hosts: ['bilibili', 'tt'], differs: { prices: { 138: 128 } } },
  { marks: ['wxPay'], differs: { prices: { 138: 128 }, smallPack: true } },
  { hosts: ['bilibili'], ios: true, differs: { sells: false } },
  { hosts: ['swan'], differs: { sells: false } },
  { hosts: ['swan'], marks: ['swan.requestPolymerPayment'], differs: { sells: true } },
  { marks: ['QuickSDK'], differs: { login: 'QuickSDKLogined' } },
  { marks: ['wxPay.goCustomer'], differs: { service: true } },
  { marks: ['gamexiao7'], differs: { service: false } },
  { marks: ['17', '4194'], differs: { support: true } },
  { marks: ['4686'], also: 'lx', differs: { namesPayments: true } },
  { marks: ['IOSXIAO7'], differs: { tinyPack: false } },
  { hosts: ['qq'], differs: { earlyStore: true } },

  { hosts: ['qq'], ios: true, differs: { ads: 'banner' } },
  { hosts: ['qq'], marks: ['QuickSDK', 'bl'], differs: { ads: 'none' } },
  { hosts: ['tt'], marks: ['tt_ADGame'], differs: { ads: 'all', number: 'toutiao_AD' } },
  { hosts: ['tt'], marks: ['ttShowAD'], differs: { interstitials: true } },

  { marks: ['jfsdk'], differs: { shareBy: 'yinfan', shareTime: 0 } },
  { marks: ['4399'], differs: { shareBy: '4399' } },
  { hosts: ['swan', 'tt', 'qq', 'bilibili', 'wx'], differs: { shareBy: undefined, shareTime: 2500 } },
  { marks: ['HORTOR_AGENT'], differs: { shareTime: 0 } },
  { marks: ['wxPay'], differs: { shareBy: 'wxPay', shareTime: 0 } },
  { marks: ['4686'], also: 'lx', differs: { shareBy: 'lx', shareTime: 0 } },

  // It brings the bridge of another host, but neither its prices nor its advertising.
  { marks: ['xiaomi'], differs: { prices: { 348: 348 }, ads: 'none', number: undefined } },
];

/** "swan.pay" is what the page's `swan` has as `pay`. */
const read = (page: object, path: string): unknown =>
  path.split('.').reduce<unknown>((owner, key) => (owner as Record<string, unknown> | undefined)?.[key], page);

/** The channel of a page: known by its host, by its marks, by the number it names, and by what the build was set to. */
export function channelOf({ name, system }: Pick<Host, 'name' | 'system'>, page: object = globalThis): Channel {
  const numbers = [settings.channel, String(read(page, 'channel_id'))];
  const isMarked = (mark: string) => numbers.includes(mark) || Boolean(read(page, mark));
  const found = { ...USUAL };
  for (const { hosts, ios, marks, also, differs } of ROWS) {
    if (hosts && !(hosts as readonly string[]).includes(name)) continue;
    if ((ios !== undefined && ios !== system.ios) || (marks && !marks.some(isMarked)) || (also && !isMarked(also)))
      continue;
    Object.assign(found, differs, { prices: { ...found.prices, ...differs.prices } });
  }
  return found;
}

export let channel = USUAL;

/** What services hear: usually the number that the page names, or else the build. */
export const channelId = (): string => channel.number ?? String(read(globalThis, 'channel_id') ?? settings.channel);

/** When the game starts, the page has all its marks. */
export function findChannel(host: Host): void {
  channel = channelOf(host);
}

/** Who is asked to log in first can't order anything before. */
export const isLoggedIn = (): boolean => !channel.login || Boolean(read(globalThis, channel.login));
