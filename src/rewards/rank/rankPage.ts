import { isOpen, shownBestStage } from '../../core/features.ts';
import { hasSeasonReward } from '../../core/matchRewards.ts';
import { resManager } from '../../core/resManager.ts';
import { hasSalaryRedDot } from '../../core/salary.ts';
import { tip } from '../../core/tip.ts';
import { FEATURES, openingText } from '../../data/features.ts';
import { after } from '../../engine/clock.ts';
import { Component, eachTick } from '../../engine/component.ts';
import { Node } from '../../engine/node.ts';
import { ScrollList } from '../../engine/scroll.ts';
import type { Stage } from '../../engine/stage.ts';
import { channel } from '../../host/channel.ts';
import { isReplaced } from '../../host/services.ts';
import { AD, Global, Main, PlayerInfo, publish, Rank } from '../../singletons.ts';
import type { Button } from '../../ui/button.ts';
import { screenAreaOf } from '../../ui/fullScreenWindow.ts';
import { fillWhenLoaded } from '../../ui/loadingIndicator.ts';
import { bindRedDot, watchRecords } from '../../ui/watchRecords.ts';
import { arrangeRankPage, rankLayout } from './rankLayout.ts';
import { RANK_ROW, RankRow } from './rankRow.ts';
import { aroundMe, bestInMatches, bestOfArea, type Ranked, updateMyInfo } from './ranks.ts';
import { salaryState } from './salaryRules.ts';

/** Up to this stage, the page shows no interstitial ads. */
const AD_FREE_STAGES = 5;
/** Stars in all tiers below the highest one. */
const LOWER_STARS = 104;
const HIGHEST_TIER = 'match/tier/5';
/** Index of the tab with the player's own place. */
const MY_TAB = 1;
/** Index of the tab with friends. The host draws their list. */
const FRIENDS_TAB = 2;
/** Minimum time between two uploads to the ranking service, in seconds. */
const UPLOAD_PAUSE = 300;

/** Returns why the player has no match results yet, or an empty text. `lockedText` is for players without matches. */
function matchesLockedText(lockedText: string): string {
  if (!isOpen('matches')) return lockedText;
  return PlayerInfo.userData.pvpData.guide ? '请先进行一局对战游戏' : '';
}

/** The rankings in the order of their switch. `lockedText` returns why the player has no place, or an empty text. */
const RANKINGS = [
  {
    tabs: 'areaTabs',
    foot: 'normalBtn',
    best: bestOfArea,
    mine: aroundMe,
    lockedText: () => (isOpen('salary') ? '' : `我的排名在${openingText('salary')}`),
  },
  {
    tabs: 'worldTabs',
    foot: 'pvpBtn',
    best: bestInMatches,
    mine: bestInMatches,
    lockedText: () =>
      matchesLockedText(`我的排名在${openingText('matches')}`) ||
      (bestInMatches().some(({ own }) => own) ? '' : '榜单暂未刷新'),
  },
] as const;

function fillRow(row: RankRow, player: Ranked): void {
  const { stars, score } = player;
  const scoreLook = stars ? { score: `${stars - LOWER_STARS}星`, badge: HIGHEST_TIER } : { score: `${score}关` };
  row.show({ ...player, ...scoreLook, vip: Global.payGame ? player.vip : 0 });
  row.visit.tapped = () => Rank?.visit(player);
}

const SALARY_TEXTS = { start: '赚俸禄', wait: '等待中', claim: '领俸禄' };

/** Keeps the text of the salary button up to date. */
function updateSalaryButton(button: Button): void {
  let shown = '';
  eachTick(button, () => {
    const text = SALARY_TEXTS[salaryState()];
    if (text === shown) return;
    shown = text;
    button.text = text;
    button.redDot = hasSalaryRedDot();
  });
}

/** The content of the ranking page. */
class Rankings {
  readonly #layout = rankLayout(isReplaced('postMessage'));
  readonly #stage: Stage;
  readonly node = this.#layout.node;
  #list!: ScrollList<Ranked, RankRow>;
  #ranking: (typeof RANKINGS)[number] = RANKINGS[0];
  /** The player's place when the list was last filled. */
  #shownPlace = Global.meRank;
  #friendsShown = false;

  constructor(screen: Stage) {
    this.#stage = screen;
    const { parts } = this.#layout;
    parts.getMoneyBtn.tapped = () => Main.open('getRankMoney');
    parts.seasonBtn.tapped = () => {
      const reason = matchesLockedText(`赛季奖励在第${FEATURES.matches.from}关开启`);
      if (reason) tip(reason);
      else Main.open('giftWindow', 'season');
    };
    bindRedDot(parts.seasonBtn, hasSeasonReward);
    updateSalaryButton(parts.getMoneyBtn);
    parts.getMoneyBtn.active = false;
    watchRecords(
      this.node,
      () => isOpen('salary'),
      (isUnlocked) => {
        parts.getMoneyBtn.active = isUnlocked;
      },
    );
    parts.types.onChoose = (type) => this.#showRanking(type);
    for (const { tabs, lockedText } of RANKINGS) {
      parts[tabs].onChoose = (tab) => {
        const reason = tab === MY_TAB && lockedText();
        if (reason) tip(reason);
        else this.#showTab(tab);
        return !reason;
      };
    }
    this.#createList();
    // Load these pictures for visits: other players may have cannons and fragments that this player hasn't unlocked.
    for (const name of ['growth', 'matchSigns']) void resManager.bundle(name);
    this.open();
    const refresh = () => this.#showTab(parts[this.#ranking.tabs].chosen);
    screen.onResize(this.node, () => {
      this.#createList();
      this.#measureFriends();
      refresh();
    });
    eachTick(this.node, () => {
      if (this.#shownPlace !== Global.meRank) refresh();
      // The host draws its list above all windows, so hide it while a window is open.
      this.showFriends(!this.#list.active && !Main.covered);
    });
  }

  /** Tells the host where to draw the list of friends. */
  #measureFriends(): void {
    const { topNode, listNode } = this.#layout.parts;
    const { height } = this.#list;
    Global.postMessage(1, 0, height, topNode.y + listNode.y - height / 2);
  }

  showFriends(shown: boolean): void {
    if (shown === this.#friendsShown) return;
    this.#friendsShown = shown;
    Global.postMessage(shown ? 7 : 6);
  }

  /** Opens the page with the best players of the area, whichever tab was open before. */
  open(): void {
    this.#layout.parts.types.mark(0);
    this.#showRanking(0);
    this.#measureFriends();
  }

  #showRanking(type: number): void {
    const { parts } = this.#layout;
    this.#ranking = RANKINGS[type];
    for (const ranking of RANKINGS) {
      const chosen = ranking === this.#ranking;
      parts[ranking.tabs].active = chosen;
      parts[ranking.foot].active = chosen;
    }
    parts[this.#ranking.tabs].mark(0);
    this.#showTab(0);
  }

  #createList(): void {
    const { parts } = this.#layout;
    this.#list?.destroy();
    this.#list = parts.listNode.add(
      new ScrollList({
        width: 700,
        height: arrangeRankPage(parts, screenAreaOf(this.#stage)),
        rowHeight: RANK_ROW.height,
        gap: RANK_ROW.gap,
        make: () => new RankRow(),
        fill: fillRow,
      }),
    );
  }

  #showTab(tab: number): void {
    const list = this.#list;
    this.#shownPlace = Global.meRank;
    list.active = tab !== FRIENDS_TAB;
    list.items = tab === MY_TAB ? this.#ranking.mine() : this.#ranking.best();
    const { height, gap } = RANK_ROW;
    // Scroll the player's own row to the middle.
    const row = tab === MY_TAB ? list.items.findIndex((player) => player.own) : 0;
    list.offset = row * (height + gap) + (height - list.height) / 2;
  }
}

/** Creates the page's content when it is first opened, and keeps the ranking service up to date. */
class RankPage extends Component {
  readonly #stage: Stage;
  #loading = false;
  #uploadedRecently = false;
  #rankings: Rankings | undefined;

  constructor(screen: Stage) {
    super();
    this.#stage = screen;
  }

  protected override enable(): void {
    if (this.#rankings) this.#rankings.open();
    else if (!this.#loading) {
      this.#loading = true;
      fillWhenLoaded(['shared'], this.node, () => {
        this.#rankings = new Rankings(this.#stage);
        this.node.add(this.#rankings.node);
      });
    }
    if (channel.leaderboard || (isOpen('salary') && !this.#uploadedRecently)) {
      this.#uploadedRecently = true;
      after(UPLOAD_PAUSE, () => {
        this.#uploadedRecently = false;
      });
      updateMyInfo(false);
    }
    // Not while the page is still loading its pictures.
    if (this.#rankings && shownBestStage() > AD_FREE_STAGES) AD.showInsert();
  }

  protected override disable(): void {
    this.#rankings?.showFriends(false);
  }
}

/** Creates the ranking page, where players also earn a salary for their place. */
export function rankPage(screen: Stage): Node {
  const page = new Node('rankPage');
  page.active = false;
  page.addComponent(new RankPage(screen));
  publish('Rank', { visit: (player) => Main.open('visit', player), updateMyInfo });
  return page;
}
