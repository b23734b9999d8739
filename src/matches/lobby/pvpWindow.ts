import { offerPack } from '../../core/giftPacks.ts';
import { ranks } from '../../core/matchRanks.ts';
import { hasLevelBox, hasSeasonReward } from '../../core/matchRewards.ts';
import { isRecord } from '../../core/shape.ts';
import { tip } from '../../core/tip.ts';
import { after } from '../../engine/clock.ts';
import { eachTick } from '../../engine/component.ts';
import type { Node } from '../../engine/node.ts';
import { GameAudio, Global, Guide, game, Main, PlayerInfo, Store } from '../../singletons.ts';
import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import type { Notice } from '../../ui/notice.ts';
import { setUpPackButton } from '../../ui/packButton.ts';
import { onTap } from '../../ui/tap.ts';
import { bindRedDot } from '../../ui/watchRecords.ts';
import type { MatchRecord } from '../core/entry.ts';
import { isStoneEventRunning } from '../loadout/exclusives.ts';
import { askForResult } from '../net/missedResult.ts';
import { exclusivesInUse } from '../play/myEntry.ts';
import { type OpponentSearch, type SearchEvents, searchOpponent } from '../play/opponentSearch.ts';
import { settleLastMatch } from '../play/settle.ts';
import { arrangeColumn, type LobbyParts, lobbyLayout } from './lobbyLayout.ts';
import { SearchView } from './searchView.ts';
import { showPlayer } from './showPlayer.ts';

/** Replays the last match. */
function replayLastMatch(): void {
  const stored: unknown = PlayerInfo.pvpRecord ?? PlayerInfo.loadUserData('pvpRecord');
  const last: unknown = isRecord(stored) && Array.isArray(stored.list) ? stored.list.at(-1) : undefined;
  if (isRecord(last)) Main.open('zhandou', last as unknown as MatchRecord);
  else tip('没有录像');
}

/** Seconds until the next screen has covered the lobby. */
const COVERED_AFTER = 0.3;

/** `PlayerInfo` of the session in which the new season was announced. It is announced once per session. */
let announcedIn: unknown;

function announceSeason(notice: Notice): void {
  if (announcedIn === PlayerInfo || !hasSeasonReward()) return;
  announcedIn = PlayerInfo;
  const season = ranks.season();
  const before = season.replace(/\d+/, (number) => String(Number(number) - 1));
  notice.init([{ msg: `当前为${season}，${before}的段位已重置，请在奖励页领取赛季结算奖励` }], 0, true);
}

/** Starts the tutorial for players who have never played a match. */
function startTutorial(): void {
  if (!PlayerInfo.userData.pvpData.guide) return;
  offerPack('matchPack');
  Guide?.teach('match');
}

/** The match lobby. Players start matches here and return to it afterwards. */
export class Lobby extends FullScreenWindow {
  readonly #parts: LobbyParts;
  readonly #searchView: SearchView;
  #search: OpponentSearch | undefined;
  #lastSearch: OpponentSearch | undefined;

  constructor() {
    const { node, parts } = lobbyLayout();
    const searchView = new SearchView(parts);
    super(node, (space) => searchView.arrange(space));
    this.#parts = parts;
    this.#searchView = searchView;
    showPlayer(parts);
    this.#connectButtons();
    // Don't draw the lobby while a battle covers it: the battle needs all the performance.
    eachTick(this, () => {
      node.drawn = !game.zhandou || game.zhandou.busy;
    });
  }

  #connectButtons(): void {
    const { cards, season, rules, closeBtn, addExp, levelNode, cancelBtn } = this.#parts;
    const { levelBtn, seasonBtn, recordBtn, stoneBtn, packBtn, rightNode, notice } = this.#parts;
    const { mapBtn, skillBtn, techBtn, exclusiveBtn, startBtn } = this.#parts;
    // Ignore taps on panels that are moving out.
    const unlessSearching = (action: () => void) => () => {
      if (!this.#search) action();
    };
    const buttons: readonly (readonly [Node, () => void])[] = [
      [closeBtn, () => this.close()],
      [cards, () => tip('保星卡可在对战失败的时候保住段位', { startY: -50, width: 600 })],
      [season, () => Main.open('matchRules', 'season')],
      [mapBtn, () => Main.open('editeMap')],
      [skillBtn, () => Main.open('editSkill', 'skill')],
      [techBtn, () => Main.open('editSkill', 'tech')],
      [exclusiveBtn, () => Main.open('editZS')],
      [addExp, () => this.close(() => Store?.show('market', 'exps'))],
    ];
    for (const [button, action] of buttons) onTap(button, unlessSearching(action));
    rules.tapped = unlessSearching(() => Main.open('matchRules', 'match'));
    recordBtn.tapped = unlessSearching(replayLastMatch);
    stoneBtn.tapped = unlessSearching(() => Main.open('pvpZS'));
    levelBtn.tapped = unlessSearching(() => Main.open('giftWindow', 'levels'));
    seasonBtn.tapped = unlessSearching(() => {
      notice.active = false;
      Main.open('giftWindow', 'season');
    });
    announceSeason(notice);
    bindRedDot(levelBtn, hasLevelBox);
    bindRedDot(seasonBtn, hasSeasonReward);

    addExp.active = Global.payGame && !Global.cantPay;
    // Centre the bar if there is no button beside it.
    if (!addExp.active) levelNode.x = 24;
    stoneBtn.active = isStoneEventRunning();
    setUpPackButton(packBtn, 'matchPack');
    let isPackShown: boolean | undefined;
    eachTick(rightNode, () => {
      if (packBtn.active === isPackShown) return;
      isPackShown = packBtn.active;
      arrangeColumn(rightNode);
    });

    startBtn.tapped = () => this.startSearch();
    cancelBtn.tapped = () => {
      cancelBtn.enabled = false;
    };
    // A search can't be cancelled in its first second. If the player tries to, cancel it at the end of that second.
    eachTick(cancelBtn, () => {
      if (!cancelBtn.enabled && this.#search?.cancel()) this.#endSearch();
    });
  }

  /**
   * Starts to look for an opponent, unless a search is already running. `previous`: the search to continue, because its
   * opponent has left.
   */
  startSearch(previous?: OpponentSearch): void {
    if (this.#search) return;
    const events: SearchEvents = {
      found: () => this.#searchView.showMatched(),
      matchReady: (referee) => {
        Main.open('banPick', referee);
        after(COVERED_AFTER, () => this.#endSearch());
      },
      failed: (opponentLeft) => {
        this.#endSearch();
        if (opponentLeft) this.continueSearch();
      },
    };
    const search = searchOpponent(events, previous);
    if (!search) return;
    this.#search = search;
    this.#lastSearch = search;
    GameAudio?.playEff('pvp_pipei');
    this.#searchView.begin(search);
  }

  continueSearch(): void {
    this.startSearch(this.#lastSearch);
  }

  #endSearch(): void {
    this.#search = undefined;
    this.#searchView.end();
  }
}

/** Settles the last match if the player left it. The result of an online match comes from the server. */
function settleUnfinishedMatch(): void {
  settleLastMatch();
  const { online } = PlayerInfo.userData.pvpData;
  if (!online) return;
  askForResult(online, (result) => {
    // Another match may have started in the meantime.
    if (PlayerInfo.userData.pvpData.online === online) settleLastMatch(result);
  });
}

/** Opens the match lobby. */
export function pvpWindow(): Lobby {
  const lobby = new Lobby();
  // Store the default selection for players who have never changed it.
  PlayerInfo.userData.pvpData.zs = exclusivesInUse();
  settleUnfinishedMatch();
  startTutorial();
  return lobby;
}

/** Starts another search from the lobby, after a match. */
export function searchAgain(): void {
  if (game.pvpWindow instanceof Lobby) game.pvpWindow.startSearch();
}

/** Continues the last search, because the opponent has left before the battle. The player keeps their waiting time. */
export function continueSearch(): void {
  if (game.pvpWindow instanceof Lobby) game.pvpWindow.continueSearch();
}
