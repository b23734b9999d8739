import { autoAdd, autoCompose } from './board/auto/autoModes.ts';
import { addTimeReduceNode, doubleDamageNode, doubleSpeedNode } from './board/boosts/boostWindows.ts';
import { creazyNode } from './board/boosts/creazyWindow.ts';
import { rainbowTipNode } from './board/boosts/rainbowTip.ts';
import { formation } from './board/modes/formationEditor.ts';
import { matchesCall } from './core/matchRewards.ts';
import { eventsCall } from './events/entries.ts';
import { crystalPicker } from './growth/cannon/crystalPicker.ts';
import { starCannon } from './growth/cannon/hall.ts';
import { bookHall, starCannonAttr, starCannonHelp, starMaterials } from './growth/cannon/hallWindows.ts';
import { changePao } from './growth/forge/forgeRoom.ts';
import {
  forgeBatch,
  forgeOdds,
  towerActivation,
  towerHelp,
  towerOverview,
  towerWash,
} from './growth/forge/forgeWindows.ts';
import { crystalDetails } from './growth/library/crystalDetails.ts';
import { crystalHelp, equipWindow } from './growth/library/library.ts';
import { normalDetails } from './growth/research/cannonPanel.ts';
import { fastLvUp } from './growth/research/fastLevel.ts';
import { stoneBookNode } from './growth/runeBoard/bookWindow.ts';
import { stoneBuyNode } from './growth/runeBoard/drawWindows.ts';
import { stoneNode } from './growth/runeBoard/runeRoom.ts';
import { stoneAttrNode, stoneChangeNode, stoneLvUpNode } from './growth/runeBoard/slotWindows.ts';
import { xuanshang } from './modes/bounty/bountyRoom.ts';
import { bountyAdd, bountyHelp } from './modes/bounty/bountyWindows.ts';
import { monsterList, tiaozhanHelp, tiaozhanResult, tiaozhanWindow } from './modes/challenge/challengeWindow.ts';
import { zhanbu } from './modes/lucky/luckyHouse.ts';
import { zhanbuGods, zhanbuOdds } from './modes/lucky/luckyWindows.ts';
import { passExchange } from './modes/pass/exchangeTab.ts';
import { passHaul, passHelp, zhanling } from './modes/pass/passWindow.ts';
import { passRaise } from './modes/pass/raiseWindow.ts';
import { sltEnd, sltHelp, sltWindow } from './modes/trials/trialWindow.ts';
import { petAlbum, petSets } from './pets/albumWindows.ts';
import { petGear, petRecycle } from './pets/gearEquip.ts';
import { petRelics } from './pets/relicsWindow.ts';
import { petWindow } from './pets/room.ts';
import { petFood, petHelp } from './pets/roomWindows.ts';
import { petTravel } from './pets/travelWindow.ts';
import { getBossGift } from './rewards/bossGift.ts';
import { getItemNode } from './rewards/chestWindow.ts';
import { getMoney } from './rewards/collect.ts';
import { dieTip } from './rewards/defeatTip.ts';
import { getGiftItem } from './rewards/giftList.ts';
import { getHelpfullGift } from './rewards/helpGift.ts';
import { getNewPao } from './rewards/newCannon.ts';
import { getNewPlayerGift } from './rewards/newcomerGift.ts';
import { itemNotEnough } from './rewards/notEnough.ts';
import { getOffLineMoney } from './rewards/offline.ts';
import { questNode } from './rewards/quests/questWindow.ts';
import { getRankMoney } from './rewards/rank/salary.ts';
import { videoGetMoney } from './rewards/recording.ts';
import { shareNode } from './rewards/shareWindow.ts';
import { sign } from './rewards/sign.ts';
import { getTimeGift } from './rewards/timedGift.ts';
import { jubaoNode, visit } from './rewards/visit/visitWindow.ts';
import { lianhuaNode } from './shell/achievements/buffsWindow.ts';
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
import { distant } from './shell/windows/distant.ts';
import { fragmentChoice } from './store/exchange.ts';
import { giftPack } from './store/giftPacks.ts';
import { mysteryOffer } from './store/mysteryOffer.ts';
import { skin } from './store/skins.ts';
import { vipDetails } from './store/vip.ts';

const events = distant(() => import('./events/windows.ts'));
const EVENT_PICTURES = { bundles: ['shared', 'events'] } as const;
const EVENT_ROOM = { ...EVENT_PICTURES, fills: true } as const;

const matches = distant(() => import('./matches/windows.ts'));
const MATCH_PICTURES = { bundles: ['shared', 'matches', 'matchSigns'] } as const;
const MATCH_ROOM = { ...MATCH_PICTURES, fills: true } as const;

/** Every window of the game by the name under which all rooms open it, and under which it stands on `game` while open. */
export const WINDOWS = {
  addTimeReduceNode,
  adFailTipNode,
  creazyNode,
  doubleDamageNode,
  doubleSpeedNode,
  formation,
  fragmentChoice,
  autoAdd,
  autoCompose,
  changePao,
  crystalDetails,
  crystalHelp,
  crystalPicker,
  equipWindow,
  forgeBatch,
  forgeOdds,
  towerActivation,
  towerHelp,
  towerOverview,
  towerWash,
  bagNode,
  fastLvUp,
  normalDetails,
  starCannon,
  starCannonAttr,
  starCannonHelp,
  starMaterials,
  bookHall,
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
  giftPack,
  lianhuaNode,
  nameEdit,
  deleteCheck,
  setNode,
  itemDetailsNode,
  itemNotEnough,
  jubaoNode,
  mysteryOffer,
  petAlbum,
  petFood,
  petGear,
  petHelp,
  petRecycle,
  petRelics,
  petSets,
  petTravel,
  petWindow,
  questNode,
  shareNode,
  sign,
  skin,
  sltEnd,
  sltHelp,
  sltWindow,
  stoneAttrNode,
  stoneBookNode,
  stoneBuyNode,
  stoneChangeNode,
  stoneLvUpNode,
  stoneNode,
  rainbowTipNode,
  monsterList,
  tiaozhanHelp,
  tiaozhanResult,
  tiaozhanWindow,
  tokenChoice,
  unlock,
  unlockAdvanceNode,
  videoGetMoney,
  vipDetails,
  vipTip,
  visit,
  xuanshang,
  bountyAdd,
  bountyHelp,
  yesOrNo,
  zhanling,
  passExchange,
  passHaul,
  passHelp,
  passRaise,
  zhanbu,
  zhanbuGods,
  zhanbuOdds,

  activity: events('activity', { ...EVENT_PICTURES, door: 'activityBtn', calls: eventsCall }),
  activityPage: events('activityPage', EVENT_ROOM),
  noticeNode: events('noticeNode', EVENT_PICTURES),
  mrhlNode: events('mrhlNode', EVENT_PICTURES),
  fanbei: events('fanbei', EVENT_ROOM),
  pvpZS: events('pvpZS', EVENT_ROOM),
  taluoOdds: events('taluoOdds', EVENT_PICTURES),
  xuyuan: events('xuyuan', EVENT_ROOM),
  xyChoose: events('xyChoose', EVENT_PICTURES),
  zhuanpan: events('zhuanpan', EVENT_PICTURES),
  zhuanpanOdds: events('zhuanpanOdds', EVENT_PICTURES),

  pvpWindow: matches('pvpWindow', { ...MATCH_ROOM, door: 'pvp', calls: matchesCall }),
  banPick: matches('banPick', MATCH_ROOM),
  zhandou: matches('zhandou', MATCH_ROOM),
  hezongSet: matches('hezongSet', MATCH_PICTURES),
  pvpEndGame: matches('pvpEndGame', MATCH_PICTURES),
  editSkill: matches('editSkill', MATCH_ROOM),
  editZS: matches('editZS', MATCH_ROOM),
  editeMap: matches('editeMap', MATCH_ROOM),
  giftWindow: matches('giftWindow', MATCH_PICTURES),
  matchRules: matches('matchRules', MATCH_PICTURES),
};
