/** Settings of a build. Each one can be changed by the environment variable that is named beside it. */
export interface Settings {
  /** Pay edition, with purchases and VIP levels. Otherwise: video edition, with rewarded videos. DUDU_PAY_GAME */
  payGame: boolean;
  /** Test build: a fixed account and channel, relaxed unlock rules and drop rates. DUDU_TEST */
  test: boolean;
  /** Match stars of the test account at each start; empty: unchanged. DUDU_TEST_DW */
  testDw: string;
  /** Match level of the test account. DUDU_PVP_LV_TEST */
  pvpLvTest: string;
  /** Technology helpers of the test account: six numbers separated by "_". DUDU_PVP_ZZ_TEST */
  pvpZzTest: string;
  /** Floor of the trial tower for the test account. DUDU_SLT_TEST_STAGE */
  sltTestStage: string;
  /** Nothing can be bought. DUDU_CANT_PAY */
  cantPay: boolean;
  /** Buyers must verify their identity: a message says so while an order is being created. DUDU_REAL_NAME */
  realName: boolean;
  /** Contact for players of some channels whose payment hasn't arrived. DUDU_SUPPORT */
  support: string;
  /**
   * Events start again by themselves, so that there is always one. Otherwise they keep their dates of 2022. DUDU_EVENTS
   */
  events: boolean;
  /** Number or name of the channel. Its rules are in host/channel.ts, and the page may add others. DUDU_CHANNEL */
  channel: string;
  /** Title of the page. DUDU_TITLE */
  title: string;
  /** https URL of the feature bundles; empty: they are on the game's own server. DUDU_CONTENT_SERVER */
  contentServer: string;
  /** Never shows the host's own ads. DUDU_NO_AD */
  noAd: boolean;
  /** Id of the Toutiao banner. Ads without an id are never shown. DUDU_TT_BANNER */
  ttBanner: string;
  /** Id of the Toutiao interstitial. DUDU_TT_INSERT */
  ttInsert: string;
  /** Id of the QQ banner. DUDU_QQ_BANNER */
  qqBanner: string;
  /** Branch id that is added to WeChat shares; empty: none. DUDU_WX_BRANCH */
  wxBranch: string;
  /** Address of the match server; empty: all opponents are played by the computer. DUDU_PVP_SERVER */
  pvpServer: string;
  /** Allows online matches in test builds. DUDU_TEST_PVP */
  testPvp: boolean;
}

const DEFAULTS: Settings = {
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

/** Reads settings from environment variables. "0", "false" and "" turn a switch off, and keep the default of a text. */
export function settingsFromEnvironment(variables: Record<string, string | undefined>): Partial<Settings> {
  const found: Record<string, string | boolean> = {};
  for (const [key, defaultValue] of Object.entries(DEFAULTS)) {
    // `pvpServer` becomes DUDU_PVP_SERVER.
    const text = variables[`DUDU_${key.replace(/[A-Z]/g, (capital) => `_${capital}`).toUpperCase()}`];
    if (text === undefined) continue;
    const isOff = ['0', 'false', ''].includes(text);
    if (typeof defaultValue === 'boolean') found[key] = !isOff;
    else found[key] = isOff ? defaultValue : text;
  }
  return found as Partial<Settings>;
}

declare const __SETTINGS__: Partial<Settings> | undefined;

const BUILD_SETTINGS: Settings = { ...DEFAULTS, ...(typeof __SETTINGS__ === 'undefined' ? {} : __SETTINGS__) };

/** The current settings. Only tests and the sample screens change them. */
export const settings: Settings = { ...BUILD_SETTINGS };

/** Returns whether players can meet each other online. Test builds only allow it if `testPvp` is set. */
export const matchesHaveServer = (): boolean => settings.pvpServer !== '' && (!settings.test || settings.testPvp);

/** Restores the settings of the build, then changes some of them. For tests and sample screens. */
export function changeSettings(changes: Partial<Settings>): void {
  Object.assign(settings, BUILD_SETTINGS, changes);
}
