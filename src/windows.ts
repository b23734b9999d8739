/*
 * Builds the table in which a window's name leads to its definition. The definitions imported
 * above are loaded together with this module; the others come from a feature's loader, which takes
 * the window's name and its options, such as the picture bundles. In those entries the name passed
 * to the loader repeats the key, so both have to change together. Options that several windows of
 * a feature share are constants, and entries spread them to add their own. `preloadWindows`
 * fetches the chunks of five loaders early, while those of events and matches aren't among them.
 */
import { autoAdd, autoCompose } from './battlePage/auto/autoModes.ts';
import { addTimeReduceNode, doubleDamageNode, doubleSpeedNode } from './battlePage/boosts/boostWindows.ts';
import { creazyNode } from './battlePage/boosts/creazyWindow.ts';
import { rainbowTipNode } from './battlePage/boosts/rainbowTip.ts';
import { formation } from './battlePage/modes/formationEditor.ts';
import type { WindowKind } from './contracts/windows.ts';
import { hasMatchesRedDot } from './core/matchRewards.ts';
import { hasVipGift } from './core/vip.ts';
import { hasEventsRedDot } from './events/entries.ts';
import { hasChallengeRedDot, nextPuzzleText } from './modes/challenge/challengeRules.ts';
import { hasLuckyRedDot, hasPassRedDot } from './modes/redDots.ts';
import { hasPetRedDot } from './pets/redDots.ts';
import { creazyGameGuanzhu, creazyGameGuide } from './rewards/agentWindows.ts';
import { getBossGift } from './rewards/bossGift.ts';
import { getItemNode } from './rewards/chestWindow.ts';
import { getMoney } from './rewards/collect.ts';
import { dieTip } from './rewards/defeatTip.ts';
import { getGiftItem } from './rewards/giftList.ts';
import { getTimeGift } from './rewards/giftPreview.ts';
import { getHelpfullGift } from './rewards/helpGift.ts';
import { getNewPao } from './rewards/newCannon.ts';
import { getNewPlayerGift } from './rewards/newcomerGift.ts';
import { itemNotEnough } from './rewards/notEnough.ts';
import { getOffLineMoney } from './rewards/offline.ts';
import { questNode } from './rewards/quests/questWindow.ts';
import { getRankMoney } from './rewards/rank/salary.ts';
import { videoGetMoney } from './rewards/recording.ts';
import { shareNode } from './rewards/shareWindow.ts';
import { sign } from './rewards/signIn.ts';
import { lianhuaNode } from './shell/achievements/achievementsWindow.ts';
import { adFailTipNode } from './shell/dialogs/noVideo.ts';
import { vipTip } from './shell/dialogs/vipTip.ts';
import { yesOrNo } from './shell/dialogs/yesNo.ts';
import { bagNode } from './shell/items/bag.ts';
import { buyItem } from './shell/items/buyItem.ts';
import { itemDetailsNode } from './shell/items/itemDetails.ts';
import { tokenChoice } from './shell/items/tokenChoice.ts';
import { deleteCheck } from './shell/settings/deleteCheck.ts';
import { nameEdit } from './shell/settings/nameEdit.ts';
import { setNode } from './shell/settings/settingsWindow.ts';
import { unlockAdvanceNode } from './shell/unlock/preview.ts';
import { unlock } from './shell/unlocks.ts';
import { lazyWindows } from './shell/windows/lazyWindows.ts';

// The code of each feature's windows is a separate chunk, which is loaded when the first of them opens.
const growth = lazyWindows(() => import('./growth/windows.ts'));
/**
 * Entries pass this as it is or spread it to add options. `as const` keeps the bundle names as
 * literal types; without it they would widen to plain strings. `crystalHelp` needs just `shared`
 * and therefore doesn't use the constant, so a bundle added here doesn't reach that window.
 */
const GROWTH_PICTURES = { bundles: ['shared', 'growth'] } as const;

/**
 * The import stays inside a function, so evaluating this module doesn't start the download. The
 * red dots and the note of the mode buttons come from static imports instead (`redDots.ts`,
 * `challengeRules.ts`), which makes them available before this chunk is there. Importing them from
 * `modes/windows.ts` would pull the windows into the code loaded at the start.
 */
const modes = lazyWindows(() => import('./modes/windows.ts'));
/**
 * Spreading this and then giving `bundles` replaces the list, it doesn't extend it. That is why
 * `zhanbu`, which also needs `matchSigns`, writes out all three names. Windows that list just
 * `shared`, such as `passHelp`, open without asking for the `modes` pictures.
 */
const MODE_PICTURES = { bundles: ['shared', 'modes'] } as const;

/**
 * `hasPetRedDot` is imported statically from its own module, so the dot on the pet button can be
 * computed while this chunk hasn't been loaded yet.
 */
const pets = lazyWindows(() => import('./pets/windows.ts'));
/**
 * Each pet window spreads this and adds options of its own. The `pets` bundle is also named
 * directly by `mysteryOffer` and `visit`, so renaming it means changing those two entries as well.
 */
const PET_PICTURES = { bundles: ['shared', 'pets'] } as const;

/**
 * The chunk and the pictures of a store window are chosen separately: `mysteryOffer` takes its
 * code from here but its pictures from `shared` and `pets`.
 */
const store = lazyWindows(() => import('./store/windows.ts'));
/**
 * Used by `giftPack` and `vipDetails`. The other store windows write out their own lists: `skin`
 * adds `skins` to these two bundles, while `fragmentChoice` and `mysteryOffer` leave out `store`.
 * A change here doesn't affect those three.
 */
const STORE_PICTURES = { bundles: ['shared', 'store'] } as const;

/**
 * There is no picture constant for this feature, because its two windows have just `shared` in
 * common. `visit` lists five bundles, including those of growth and pets, whereas `jubaoNode` gets
 * by with one.
 */
const visits = lazyWindows(() => import('./rewards/visit/windows.ts'));

/** Loads the code of windows that aren't needed at the start, but often soon after. Called once the battle runs. */
export const preloadWindows = (): Promise<unknown> =>
  Promise.all([growth, modes, pets, store, visits].map((feature) => feature.fetch()));

/**
 * Not in the list of `preloadWindows`, so that call leaves this chunk alone and opening an event
 * window may have to wait for it. To fetch it early, add `events` to that list; the order of the
 * declarations doesn't matter, because the list is built when the function is called. The dot of
 * the activity button doesn't depend on the chunk, since `hasEventsRedDot` is imported statically.
 */
const events = lazyWindows(() => import('./events/windows.ts'));
/**
 * For event windows that don't fill the screen. `activity` spreads it to add a button and a red
 * dot; the others, such as `noticeNode` and `zhuanpan`, pass it unchanged.
 */
const EVENT_PICTURES = { bundles: ['shared', 'events'] } as const;
/**
 * `satisfies` checks the options against `WindowKind` right here, so a misspelt key is an error at
 * this line and not in each entry that uses the constant. Unlike a type annotation, it keeps the
 * literal types. `activityPage`, `fanbei`, `pvpZS` and `xuyuan` share this very object, so it must
 * hold nothing that is meant for a single window.
 */
const EVENT_SCREEN = { ...EVENT_PICTURES, fullScreen: true } as const satisfies Partial<WindowKind>;

/**
 * Like `events`, this chunk isn't fetched by `preloadWindows`. The dot of the `pvp` button is
 * computed in `core/matchRewards.ts`, so it works without the chunk.
 */
const matches = lazyWindows(() => import('./matches/windows.ts'));
/**
 * `matchSigns` is a bundle apart from `matches`, which lets `zhanbu`, `fragmentChoice` and `visit`
 * ask for the signs without the other match pictures. Moving pictures from one bundle to the other
 * therefore affects windows outside this feature.
 */
const MATCH_PICTURES = { bundles: ['shared', 'matches', 'matchSigns'] } as const;
/**
 * The three match bundles plus `fullScreen: true`. `pvpWindow` spreads it to add its button and
 * dot; the editors and `banPick` pass it unchanged. Smaller windows such as `matchRules` use
 * `MATCH_PICTURES`, because they must not be marked as full screen.
 */
const MATCH_SCREEN = { ...MATCH_PICTURES, fullScreen: true } as const satisfies Partial<WindowKind>;

/** All windows of the game. `Main.open` takes these names, and while a window is open, `game` has it under its name. */
export const WINDOWS = {
  addTimeReduceNode,
  adFailTipNode,
  creazyGameGuanzhu,
  creazyGameGuide,
  creazyNode,
  doubleDamageNode,
  doubleSpeedNode,
  formation,
  autoAdd,
  autoCompose,
  bagNode,
  buyItem,
  getGiftItem,
  getItemNode,
  getMoney,
  getNewPao,
  dieTip,
  getBossGift,
  getHelpfullGift,
  getNewPlayerGift,
  getOffLineMoney,
  getRankMoney,
  getTimeGift,
  lianhuaNode,
  nameEdit,
  deleteCheck,
  setNode,
  itemDetailsNode,
  itemNotEnough,
  questNode,
  shareNode,
  sign,
  rainbowTipNode,
  tokenChoice,
  unlock,
  unlockAdvanceNode,
  videoGetMoney,
  vipTip,
  yesOrNo,

  changePao: growth('changePao', { ...GROWTH_PICTURES, button: 'changePao' }),
  crystalDetails: growth('crystalDetails', { ...GROWTH_PICTURES, single: true }),
  crystalHelp: growth('crystalHelp', { bundles: ['shared'], single: true }),
  crystalPicker: growth('crystalPicker', { ...GROWTH_PICTURES, single: true }),
  equipWindow: growth('equipWindow', { ...GROWTH_PICTURES, fullScreen: true, button: 'equip' }),
  forgeBatch: growth('forgeBatch', { ...GROWTH_PICTURES, single: true }),
  forgeOdds: growth('forgeOdds', { ...GROWTH_PICTURES, single: true }),
  towerActivation: growth('towerActivation', GROWTH_PICTURES),
  towerHelp: growth('towerHelp', { ...GROWTH_PICTURES, single: true }),
  towerOverview: growth('towerOverview', { ...GROWTH_PICTURES, single: true }),
  towerWash: growth('towerWash', GROWTH_PICTURES),
  fastLvUp: growth('fastLvUp', GROWTH_PICTURES),
  normalDetails: growth('normalDetails', GROWTH_PICTURES),
  starCannon: growth('starCannon', { ...GROWTH_PICTURES, fullScreen: true, single: true }),
  starCannonAttr: growth('starCannonAttr', { ...GROWTH_PICTURES, single: true }),
  starCannonHelp: growth('starCannonHelp', { ...GROWTH_PICTURES, single: true }),
  starMaterials: growth('starMaterials', { ...GROWTH_PICTURES, single: true }),
  bookHall: growth('bookHall', { ...GROWTH_PICTURES, single: true }),
  stoneAttrNode: growth('stoneAttrNode', { ...GROWTH_PICTURES, single: true }),
  stoneBookNode: growth('stoneBookNode', GROWTH_PICTURES),
  stoneBuyNode: growth('stoneBuyNode', GROWTH_PICTURES),
  stoneChangeNode: growth('stoneChangeNode', { ...GROWTH_PICTURES, single: true }),
  stoneLvUpNode: growth('stoneLvUpNode', { ...GROWTH_PICTURES, single: true }),
  stoneNode: growth('stoneNode', { ...GROWTH_PICTURES, fullScreen: true }),

  sltEnd: modes('sltEnd', MODE_PICTURES),
  sltHelp: modes('sltHelp', { ...MODE_PICTURES, single: true }),
  sltWindow: modes('sltWindow', { ...MODE_PICTURES, fullScreen: true }),
  monsterList: modes('monsterList', { ...MODE_PICTURES, single: true }),
  tiaozhanHelp: modes('tiaozhanHelp', { bundles: ['shared'], single: true }),
  tiaozhanResult: modes('tiaozhanResult', MODE_PICTURES),
  tiaozhanWindow: modes('tiaozhanWindow', {
    ...MODE_PICTURES,
    fullScreen: true,
    button: 'tiaozhan',
    hasRedDot: hasChallengeRedDot,
    note: nextPuzzleText,
  }),
  xuanshang: modes('xuanshang', { ...MODE_PICTURES, fullScreen: true }),
  bountyAdd: modes('bountyAdd', { ...MODE_PICTURES, single: true }),
  bountyHelp: modes('bountyHelp', { bundles: ['shared'], single: true }),
  zhanling: modes('zhanling', { ...MODE_PICTURES, fullScreen: true, button: 'zhanling', hasRedDot: hasPassRedDot }),
  passExchange: modes('passExchange', { ...MODE_PICTURES, single: true }),
  claimedPassRewards: modes('claimedPassRewards', { bundles: ['shared'] }),
  passHelp: modes('passHelp', { bundles: ['shared'], single: true }),
  buyPassLevel: modes('buyPassLevel', { ...MODE_PICTURES, single: true }),
  zhanbu: modes('zhanbu', {
    bundles: ['shared', 'modes', 'matchSigns'],
    fullScreen: true,
    button: 'zhanbu',
    hasRedDot: hasLuckyRedDot,
  }),
  zhanbuGods: modes('zhanbuGods', { ...MODE_PICTURES, single: true }),
  zhanbuOdds: modes('zhanbuOdds', { bundles: ['shared'], single: true }),

  petAlbum: pets('petAlbum', { ...PET_PICTURES, single: true, fullScreen: true }),
  petFood: pets('petFood', { ...PET_PICTURES, single: true }),
  petGear: pets('petGear', { ...PET_PICTURES, single: true }),
  petHelp: pets('petHelp', { ...PET_PICTURES, single: true }),
  petRecycle: pets('petRecycle', { ...PET_PICTURES, single: true }),
  petRelics: pets('petRelics', { ...PET_PICTURES, single: true, fullScreen: true }),
  petSets: pets('petSets', { ...PET_PICTURES, single: true }),
  petTravel: pets('petTravel', { ...PET_PICTURES, single: true }),
  petWindow: pets('petWindow', { ...PET_PICTURES, fullScreen: true, button: 'pet', hasRedDot: hasPetRedDot }),

  fragmentChoice: store('fragmentChoice', { bundles: ['shared', 'matchSigns'] }),
  giftPack: store('giftPack', { ...STORE_PICTURES, single: true }),
  mysteryOffer: store('mysteryOffer', { bundles: ['shared', 'pets'], single: true }),
  skin: store('skin', { bundles: ['shared', 'store', 'skins'], fullScreen: true }),
  vipDetails: store('vipDetails', { ...STORE_PICTURES, button: 'vipLevelBtn', hasRedDot: () => hasVipGift() }),

  jubaoNode: visits('jubaoNode', { bundles: ['shared'] }),
  visit: visits('visit', { bundles: ['shared', 'growth', 'pets', 'skins', 'matchSigns'], fullScreen: true }),

  activity: events('activity', { ...EVENT_PICTURES, button: 'activityBtn', hasRedDot: hasEventsRedDot }),
  activityPage: events('activityPage', EVENT_SCREEN),
  noticeNode: events('noticeNode', EVENT_PICTURES),
  mrhlNode: events('mrhlNode', EVENT_PICTURES),
  fanbei: events('fanbei', EVENT_SCREEN),
  pvpZS: events('pvpZS', EVENT_SCREEN),
  taluoOdds: events('taluoOdds', EVENT_PICTURES),
  xuyuan: events('xuyuan', EVENT_SCREEN),
  xyChoose: events('xyChoose', EVENT_PICTURES),
  zhuanpan: events('zhuanpan', EVENT_PICTURES),
  zhuanpanOdds: events('zhuanpanOdds', EVENT_PICTURES),

  pvpWindow: matches('pvpWindow', { ...MATCH_SCREEN, button: 'pvp', hasRedDot: hasMatchesRedDot }),
  banPick: matches('banPick', MATCH_SCREEN),
  zhandou: matches('zhandou', MATCH_SCREEN),
  hezongSet: matches('hezongSet', MATCH_PICTURES),
  pvpEndGame: matches('pvpEndGame', MATCH_PICTURES),
  editSkill: matches('editSkill', MATCH_SCREEN),
  editZS: matches('editZS', MATCH_SCREEN),
  editeMap: matches('editeMap', MATCH_SCREEN),
  giftWindow: matches('giftWindow', MATCH_PICTURES),
  matchRules: matches('matchRules', MATCH_PICTURES),
};
