import { settings } from '../settings.ts';
import type { HostName } from './bridge.ts';
import type { Host } from './host.ts';

/** Ways of sharing that belong to the page around the game. They need a service of the operator. */
export type PageShare = 'wxPay' | '4399' | 'yinfan' | 'lx';

/**
 * Rules that differ between channels, which are the sites and apps that publish the game. Features ask for these rules,
 * never for the name of a channel.
 */
export interface Channel {
  /** Channel number for services, if it isn't the one that the page sets. */
  id?: string;
  /** Monsters are faster, and have more hit points from stage 16 on. */
  toughMonsters: boolean;
  /**
   * New accounts that have paid little play in a hard mode, with other odds. `core/accountOdds.ts` decides which ones.
   */
  hardForNewPlayers: boolean;
  /** All gold amounts that depend on the stage are halved. */
  halfGold: boolean;
  /** UFOs bring half as many diamonds and gems. */
  halfUfos: boolean;
  /** Diamonds in a salary from the ranking. The gems are a multiple of this. */
  salary: number;
  /** Messages tell players from time to time how many others they have passed. */
  announcesPlace: boolean;
  /** The channel has its own leaderboard, which receives the player's record each time the ranking opens. */
  leaderboard: boolean;
  /** Statistics are reported. */
  reportsStatistics: boolean;
  /** A copy of the save is sent as soon as the first stage is passed. */
  earlySaveCopy: boolean;
  /** The first change of the player's name is free. */
  freeRename: boolean;
  /** Players can change their names. */
  canRename: boolean;
  /** Players can see their id. */
  showsPlayerId: boolean;
  /** The number of videos per day is limited. A player who has used them up is told to come back tomorrow. */
  limitsVideos: boolean;
  /** The help after a defeat is also available without a video. */
  freeHelp: boolean;
  /** Returning players are offered to add the game to the desktop. */
  offersShortcut: boolean;
  /**
   * The channel's agent offers a code for following the game, a page for its best customers, and a menu for sharing.
   */
  agent: boolean;
  /** Which table of VIP levels is used. */
  vipTable: 'usual' | 'early';
  /** The first payment of each day also brings two cannons. */
  dailyCannons: boolean;
  /** Purchases are possible. */
  sells: boolean;
  /** Global variable that the page sets once the player has logged in. Until then, nothing can be ordered. */
  loginFlag?: string;
  /** The page lists its payment methods. If the list is empty, nothing can be ordered. */
  listsPayments: boolean;
  /** The page offers a chat with customer service. */
  hasCustomerService: boolean;
  /** The VIP window shows the operator's own contact for payments that haven't arrived. */
  showsSupportContact: boolean;
  /** Prices in yuan that the channel doesn't support, each with its replacement. */
  prices: Readonly<Record<number, number>>;
  /** Sells diamonds for 1 yuan. */
  tinyPack: boolean;
  /** Sells diamonds for 12 yuan. */
  smallPack: boolean;
  /** The store is open from the first stage. */
  earlyStore: boolean;
  /** The host's own ads. If there are any, the game sells nothing. */
  ads: 'none' | 'banner' | 'all';
  /** Shows interstitials until the player buys something. */
  interstitials: boolean;
  /**
   * How the page shares, if the operator has connected a service for it. Otherwise the game shares through the host.
   */
  shareBy?: PageShare;
  /** On hosts that don't report the result of a share: how long the player must be away for it to count, in ms. */
  shareTime: number;
}

const DEFAULTS: Channel = {
  toughMonsters: false,
  hardForNewPlayers: false,
  halfGold: false,
  halfUfos: false,
  salary: 20,
  announcesPlace: false,
  leaderboard: false,
  reportsStatistics: true,
  earlySaveCopy: true,
  freeRename: true,
  canRename: true,
  showsPlayerId: true,
  limitsVideos: false,
  freeHelp: false,
  offersShortcut: false,
  agent: false,
  vipTable: 'usual',
  dailyCannons: false,
  sells: true,
  listsPayments: false,
  hasCustomerService: false,
  showsSupportContact: false,
  prices: {},
  tinyPack: true,
  smallPack: false,
  earlyStore: false,
  ads: 'none',
  interstitials: false,
  shareTime: 2500,
};

/** Rules that differ from the defaults. They apply if all the given conditions are met. */
interface Row {
  hosts?: readonly HostName[];
  ios?: boolean;
  /** Names of global variables of the page, or channel numbers. One of them is enough. */
  marks?: readonly string[];
  /** Another mark that must be there as well. */
  andMark?: string;
  changes: Partial<Channel>;
}

/** All matching rows apply, and later ones override earlier ones. */
const RULES: readonly Row[] = [
  { marks: ['gamexiao7', 'XYOUXI_SDK', 'xjygame', '4771', '2267'], changes: { toughMonsters: true } },
  { marks: ['XYOUXI_SDK', 'xjygame', '1362', '4010', '4771', '2267'], changes: { hardForNewPlayers: true } },
  { marks: ['xjygame'], changes: { halfGold: true, halfUfos: true, salary: 12, freeRename: false } },
  { marks: ['gamexiao7', 'wxPay'], changes: { announcesPlace: true } },
  { marks: ['4399'], changes: { leaderboard: true, reportsStatistics: false } },
  { marks: ['XYOUXI_SDK', '4771', '2267'], changes: { earlySaveCopy: false } },
  { marks: ['gamexiao7'], changes: { vipTable: 'early', dailyCannons: true } },

  { marks: ['HORTOR_AGENT'], changes: { agent: true } },
  { marks: ['qqShenhe'], changes: { canRename: false } },
  { marks: ['4399'], changes: { showsPlayerId: false, limitsVideos: true } },
  { hosts: ['quick'], changes: { freeHelp: true } },
  { hosts: ['quick'], marks: ['oppo_payGame'], changes: { offersShortcut: true } },
  { hosts: ['swan'], ios: false, changes: { offersShortcut: true } },

  { hosts: ['bilibili', 'wx', 'tt'], changes: { prices: { 348: 328 } } },
  { hosts: ['bilibili', 'tt'], changes: { prices: { 138: 128 } } },
  { marks: ['wxPay'], changes: { prices: { 138: 128 }, smallPack: true } },
  { hosts: ['bilibili'], ios: true, changes: { sells: false } },
  { hosts: ['swan'], changes: { sells: false } },
  { hosts: ['swan'], marks: ['swan.requestPolymerPayment'], changes: { sells: true } },
  { marks: ['QuickSDK'], changes: { loginFlag: 'QuickSDKLogined' } },
  { marks: ['wxPay.goCustomer'], changes: { hasCustomerService: true } },
  { marks: ['gamexiao7'], changes: { hasCustomerService: false } },
  { marks: ['17', '4194'], changes: { showsSupportContact: true } },
  { marks: ['4686'], andMark: 'lx', changes: { listsPayments: true } },
  { marks: ['IOSXIAO7'], changes: { tinyPack: false } },
  { hosts: ['qq'], changes: { earlyStore: true } },

  { hosts: ['qq'], ios: true, changes: { ads: 'banner' } },
  { hosts: ['qq'], marks: ['QuickSDK', 'bl'], changes: { ads: 'none' } },
  { hosts: ['tt'], marks: ['tt_ADGame'], changes: { ads: 'all', id: 'toutiao_AD' } },
  { hosts: ['tt'], marks: ['ttShowAD'], changes: { interstitials: true } },

  { marks: ['jfsdk'], changes: { shareBy: 'yinfan', shareTime: 0 } },
  { marks: ['4399'], changes: { shareBy: '4399' } },
  { hosts: ['swan', 'tt', 'qq', 'bilibili', 'wx'], changes: { shareBy: undefined, shareTime: 2500 } },
  { marks: ['HORTOR_AGENT'], changes: { shareTime: 0 } },
  { marks: ['wxPay'], changes: { shareBy: 'wxPay', shareTime: 0 } },
  { marks: ['4686'], andMark: 'lx', changes: { shareBy: 'lx', shareTime: 0 } },

  // Its page has the bridge of another host, but neither the prices nor the ads of that host.
  { marks: ['xiaomi'], changes: { prices: { 348: 348 }, ads: 'none', id: undefined } },
];

/** Reads a path of global variables: "swan.pay" is `pay` of the page's `swan`. */
const readGlobal = (page: object, path: string): unknown =>
  path.split('.').reduce<unknown>((owner, key) => (owner as Record<string, unknown> | undefined)?.[key], page);

/** Finds the rules for a page, by its host, its global variables, its channel number and the build's settings. */
export function channelOf({ name, system }: Pick<Host, 'name' | 'system'>, page: object = globalThis): Channel {
  const numbers = [settings.channel, String(readGlobal(page, 'channel_id'))];
  const isMarked = (mark: string) => numbers.includes(mark) || Boolean(readGlobal(page, mark));
  const rules = { ...DEFAULTS };
  for (const { hosts, ios, marks, andMark, changes } of RULES) {
    if (hosts && !(hosts as readonly string[]).includes(name)) continue;
    if (ios !== undefined && ios !== system.ios) continue;
    if (marks && !marks.some(isMarked)) continue;
    if (andMark && !isMarked(andMark)) continue;
    Object.assign(rules, changes, { prices: { ...rules.prices, ...changes.prices } });
  }
  return rules;
}

/** The rules of the current channel. */
export let channel = DEFAULTS;

/** Returns the channel number for services: usually the one that the page sets, or else that of the build. */
export const channelId = (): string => channel.id ?? String(readGlobal(globalThis, 'channel_id') ?? settings.channel);

/** Finds the current channel. Called when the game starts, because the page sets its global variables late. */
export function findChannel(host: Host): void {
  channel = channelOf(host);
}

/** Returns whether the player can order something. On some channels, that needs a login. */
export const isLoggedIn = (): boolean => !channel.loginFlag || Boolean(readGlobal(globalThis, channel.loginFlag));
