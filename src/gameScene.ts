import { mountBattle } from './battle/mount.ts';
import { type BattlePage, battlePage } from './battlePage/battlePage.ts';
import { mountControls } from './battlePage/mount.ts';
import type { WindowKind, WindowName } from './contracts/windows.ts';
import { Clock } from './core/clock/clock.ts';
import { isNear } from './core/features.ts';
import { type Gain, mergeGains } from './core/gains.ts';
import { startGameAudio } from './core/gameAudio.ts';
import { checkYueka } from './core/monthCards.ts';
import { now } from './core/now.ts';
import { owedRewards } from './core/owedRewards.ts';
import { refreshEquipBuff, refreshEquipSkill } from './core/petEquipment.ts';
import { sellsForMoney } from './core/selling.ts';
import { fetchSkins } from './core/skins.ts';
import { limitsOf } from './core/vipLimits.ts';
import { COUNTDOWNS } from './countdowns.ts';
import { after } from './engine/clock.ts';
import { prepareDigits } from './engine/digits.ts';
import { Node } from './engine/node.ts';
import { DESIGN, type Stage } from './engine/stage.ts';
import { reloadActivity } from './events/currentEvents.ts';
import { updateTiaozhanBuff } from './growth/challengeBuff.ts';
import { updateMedalBuff } from './growth/medals.ts';
import { researchPage } from './growth/research/researchPage.ts';
import { hasFillableSlot, unlockSlots } from './growth/runeBoard/slots.ts';
import { updateInsertedStoneAttr } from './growth/runes.ts';
import { updateTechnologyAttr, updateTechnologyById } from './growth/technologies.ts';
import { createGuide } from './guide/guide.ts';
import { channel, findChannel } from './host/channel.ts';
import { host } from './host/index.ts';
import { requestPaymentMethods } from './host/pageCalls.ts';
import { renewSeason } from './modes/pass/renewSeason.ts';
import { trialsPage } from './modes/trials/trialsPage.ts';
import { NEW_DAY } from './newDay.ts';
import { addPetToBattle } from './pets/fieldPet.ts';
import { preloadPictures } from './pictures.ts';
import { showGetMoney } from './rewards/collect.ts';
import { doGiftItem } from './rewards/giftList.ts';
import { shareVisitByLink, shareVisitByQuery } from './rewards/invitations.ts';
import { offerSignIn } from './rewards/newDay.ts';
import { rankPage } from './rewards/rank/rankPage.ts';
import { recordButton } from './rewards/recording.ts';
import { startSharing } from './rewards/share.ts';
import { settings } from './settings.ts';
import { updateAchievementBuff } from './shell/achievements.ts';
import { startAd } from './shell/ad.ts';
import { loadData } from './shell/loadData.ts';
import { LoadingCover } from './shell/loadingCover.ts';
import { Main } from './shell/main.ts';
import { migrate } from './shell/migrate/index.ts';
import * as tables from './shell/tables.ts';
import { checkUnlock, reopenPopups } from './shell/unlocks.ts';
import { bottom, GameAudio, Global, Guide, game, PlayerInfo, publish, Share } from './singletons.ts';
import { recallOrders } from './store/orders/order.ts';
import { storePage } from './store/storePage.ts';
import { backdrop } from './ui/backdrop.ts';
import { onColour } from './ui/style.ts';
import { watchRecords } from './ui/watchRecords.ts';
import { preloadWindows, WINDOWS } from './windows.ts';

/** Functions of other features that are published as part of `Main`. */
const mainFunctions = {
  ...tables,
  updateTiaozhanBuff,
  updateMedalBuff,
  updateInsertedStoneAttr,
  updateTechnologyAttr,
  updateTechnologyById,
  updateAchievementBuff,
  checkUnlock,
  doGiftItem,
  showGetMoney,
  reloadActivity,
  shareVisitByQuery,
};

/** Migrates old saves, applies permanent bonuses, and starts ads, sharing, sound and the game's clock. */
function prepare(scene: Node): void {
  const { test } = settings;
  const cantPay = !sellsForMoney();
  const payGame = settings.payGame && !host.startAds;
  Object.assign(Global, { test, cantPay, payGame, ttShowAD: channel.interstitials });
  // Players who meet over the network need different account numbers, so the fixed test account is off then.
  migrate(PlayerInfo, { now: now(), payGame, test: test && !settings.testPvp });
  Object.assign(Global, limitsOf(PlayerInfo.userData, Global));
  for (const kind of ['cannon', 'magic'] as const) updateTiaozhanBuff(kind);
  for (const key of ['ad', 'diamond', 'sign', 'onLine', 'add'] as const) updateAchievementBuff(key);
  updateTechnologyAttr();
  refreshEquipBuff();
  refreshEquipSkill();
  checkYueka();
  startAd();
  startSharing();
  // The start scene has already started the sound, unless it was skipped.
  if (!GameAudio) startGameAudio();
  scene.addComponent(
    new Clock({ newDay: NEW_DAY, timePassed: COUNTDOWNS, start: renewSeason, openDailyWindows: offerSignIn }),
  );
  PlayerInfo.startSaving();
}

/** Keeps the size of the game node and the insets up to date with the screen. */
function fitToStage(node: Node, stage: Stage): void {
  const resize = () => {
    const { width, height } = stage.root;
    // On wider screens the game keeps its width and stays in the middle.
    node.width = DESIGN.width;
    node.height = height;
    Global.widthOffset = width - DESIGN.width;
    Global.topDis = host.system.topInset(height);
    Global.bottomDis = host.system.bottomInset(height);
  };
  resize();
  stage.onResize(node, resize);
}

/** Loads the save and the data that depends on it. The returned function grants the rewards of earlier sessions. */
function loadSave(): () => Gain[] {
  loadData(PlayerInfo);
  GameAudio?.loadTunes();
  void fetchSkins(PlayerInfo.userData);
  return owedRewards();
}

/** Applies the bonuses of medals and runes, and starts the bottom bar, the first tutorial, popups and invitations. */
function startPlaying(): void {
  for (const type of [1, 2] as const) updateMedalBuff(type);
  unlockSlots();
  updateInsertedStoneAttr();
  bottom?.init();
  if (PlayerInfo.userData.firstGame) after(1, () => Guide?.teach('firstGame'));
  else if (channel.offersShortcut) host.offerShortcutAtStart();
  // Wait for the next tick: the nodes that `reopenPopups` changes are not active before.
  after(0, reopenPopups);
  shareVisitByLink();
  // Friends may accept an invitation long after it was sent.
  if (PlayerInfo.userData.haveShared) Share.getRequestShareStart();
}

/**
 * Font sizes of numbers that appear in many windows, but not in the battle. They are prepared before a window opens.
 */
const DIGIT_SIZES = [21, 22, 24, 28, 32, 36];

/** Loads what the player will need soon: windows, pictures, tunes and digits. */
function preload(node: Node): void {
  void preloadWindows();
  preloadPictures(node);
  watchRecords(
    node,
    () => isNear('rainbow'),
    () => GameAudio?.loadTunes(),
  );
  prepareDigits(DIGIT_SIZES.map((size) => onColour(size)));
}

function showOwedRewards(main: Main, gains: readonly Gain[]): void {
  const owed = mergeGains(gains);
  if (owed.length > 0) main.open({ name: 'getGiftItem', turn: 'last' }, owed, { note: '上次没来得及领取的奖励' });
}

const windowNames = Object.keys(WINDOWS) as WindowName[];

/** Adds the battle, the pet, the merge grid and the buttons to the battle page, and the bottom bar to `pagesNode`. */
function fillBattlePage(parts: BattlePage, pagesNode: Node): void {
  mountBattle(parts);
  addPetToBattle(parts.mapNode);
  if (host.sharing.recorder) parts.sideNode.add(recordButton()).place(325, -9);
  mountControls(
    parts,
    pagesNode,
    windowNames.map((name) => ({ name, ...(WINDOWS[name] as WindowKind<never>) })),
  );
}

/**
 * Creates the game scene: five pages over one background, the bottom bar, and `Main`, which starts everything in order.
 */
export function createGameScene(stage: Stage): Node {
  findChannel(host);
  requestPaymentMethods();
  const scene = new Node('game');
  scene.add(backdrop(stage));
  const { node: battle, parts } = battlePage();
  const pages = [rankPage(stage), researchPage(), battle, trialsPage(stage), storePage(stage)];
  const cover = new LoadingCover(stage);
  const node = new Node('Main');
  fitToStage(node, stage);
  const pagesNode = node.add(new Node('pages'));
  for (const page of pages) pagesNode.add(page);

  let grantOwedRewards: () => Gain[] = () => [];
  const main = new Main(pages, WINDOWS, {
    load() {
      grantOwedRewards = loadSave();
    },
    prepare: () => prepare(node),
    enter() {
      cover.lift();
      startPlaying();
      preload(node);
      after(1, () => {
        showOwedRewards(main, grantOwedRewards());
        recallOrders(scene);
      });
      performance.mark('game');
    },
  });
  publish('Main', Object.assign(main, mainFunctions));
  node.add(createGuide());
  publish('Stone', { checkUnlock: unlockSlots, hasFittingRune: hasFillableSlot });
  fillBattlePage(parts, pagesNode);
  for (const name of windowNames) Object.defineProperty(game, name, { get: () => main.windowOf(name) });
  node.addComponent(main);
  scene.add(node);
  scene.add(cover);
  return scene;
}
