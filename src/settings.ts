/** What one build of the game can be set to; every value can be changed by the environment variable named beside it. */
export interface Settings {
  /** The pay edition sells goods and has VIP levels; the advertising edition has rewarded videos. DUDU_PAY_GAME */
  payGame: boolean;
  /** Fixed account and channel, relaxed locks and drops. DUDU_TEST */
  test: boolean;
  /** What the test account begins with, each time: stars in matches. Empty: as it is. DUDU_TEST_DW */
  testDw: string;
  /** Level in matches. DUDU_PVP_LV_TEST */
  pvpLvTest: string;
  /** Helpers of the technologies, six numbers with "_" between them. DUDU_PVP_ZZ_TEST */
  pvpZzTest: string;
  /** Storey of the trial tower. DUDU_SLT_TEST_STAGE */
  sltTestStage: string;
  /** Buying is switched off. DUDU_CANT_PAY */
  cantPay: boolean;
  /** Buyers must show who they are: who taps again while an order is made is told so. DUDU_REAL_NAME */
  realName: boolean;
  /** Where players of some channels ask after a payment that hasn't come. DUDU_SUPPORT */
  support: string;
  /** Events renew themselves, so that something always runs; without it the table of 2022 stands as it is. DUDU_EVENTS */
  events: boolean;
  /** Number or mark of the channel, whose rules stand in host/channel.ts; a page may bring its own. DUDU_CHANNEL */
  channel: string;
  /** DUDU_TITLE */
  title: string;
  /** Where feature bundles come from, https only; empty: from the game's own address. DUDU_CONTENT_SERVER */
  contentServer: string;
  /** The host's own advertising stays away, also where the game lives on it. DUDU_NO_AD */
  noAd: boolean;
  /** Ad units of the hosts that the game can live on, each by its id; an empty one never shows. DUDU_TT_BANNER */
  ttBanner: string;
  /** DUDU_TT_INSERT */
  ttInsert: string;
  /** DUDU_QQ_BANNER */
  qqBanner: string;
  /** WeChat shares to the branch of this id; empty: to none. DUDU_WX_BRANCH */
  wxBranch: string;
  /** Address of the matches, "ws://" before it for a line without encryption; empty: the computer plays. DUDU_PVP_SERVER */
  pvpServer: string;
  /** Matches over the network also with test values. DUDU_TEST_PVP */
  testPvp: boolean;
}

const SHIPPED: Settings = {
  payGame: false,
  test: true,
  testDw: '',
  pvpLvTest: '',
  pvpZzTest: '',
  sltTestStage: '',
  cantPay: true,
  realName: false,
  support: '',
  events: true,
  channel: '0',
  title: '嘟嘟守殿',
  contentServer: '',
  noAd: false,
  ttBanner: '',
  ttInsert: '',
  qqBanner: '',
  wxBranch: '',
  pvpServer: '',
  testPvp: false,
};

/** The settings that environment variables name; "0", "false" and "" switch off, and leave a text as it is shipped. */
export function settingsFromEnvironment(variables: Record<string, string | undefined>): Partial<Settings> {
  const found: Record<string, string | boolean> = {};
  for (const [key, shipped] of Object.entries(SHIPPED)) {
    const text = variables[`DUDU_${key.replace(/[A-Z]/g, (capital) => `_${capital}`).toUpperCase()}`];
    if (text === undefined) continue;
    const off = ['0', 'false', ''].includes(text);
    found[key] = typeof shipped === 'boolean' ? !off : off ? shipped : text;
  }
  return found as Partial<Settings>;
}

declare const __SETTINGS__: Partial<Settings> | undefined;

const BUILT: Settings = { ...SHIPPED, ...(typeof __SETTINGS__ === 'undefined' ? {} : __SETTINGS__) };

export const settings: Settings = { ...BUILT };

/** Fixed test values keep a game to itself, unless matches are what is tested. */
export const matchesHaveServer = (): boolean => settings.pvpServer !== '' && (!settings.test || settings.testPvp);

/** For tests: the build's settings with some of them changed. */
export function changeSettings(changes: Partial<Settings>): void {
  Object.assign(settings, BUILT, changes);
}
