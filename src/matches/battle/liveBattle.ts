import { ranks } from '../../core/matchRanks.ts';
import { after } from '../../engine/clock.ts';
import { eachTick } from '../../engine/component.ts';
import type { Node } from '../../engine/node.ts';
import { tween } from '../../engine/tween.ts';
import { host } from '../../host/index.ts';
import { game, Main, Net, PlayerInfo } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { prepareGreyPopup } from '../../ui/popup.ts';
import { SECOND } from '../core/constants.ts';
import type { MatchRecord } from '../core/entry.ts';
import type { PlayerNumber } from '../core/frame.ts';
import type { Side } from '../core/side.ts';
import { continueSearch } from '../lobby/pvpWindow.ts';
import { askForResult } from '../net/missedResult.ts';
import { LiveMatch } from '../play/liveMatch.ts';
import type { MatchEnd, Referee } from '../play/referee.ts';
import { discardMatch, markRunning, markWon, settle } from '../play/settle.ts';
import type { BattleParts } from './battleLayout.ts';
import { BattleScene } from './battleScene.ts';
import { FieldTouches, showDetailsOnTap } from './fieldTouches.ts';
import { showMessage, showMessageAt } from './messages.ts';

/** Frame from which the surrender button is visible, so that nobody taps it by mistake at the beginning. */
const SURRENDER_FROM = 30 * SECOND;
/** Hints in a player's first match, by second. Some of them point at a button. */
const HINTS: Readonly<Record<number, readonly [text: string, button?: (parts: BattleParts) => Node]>> = {
  // A hint above the cannon button itself would cover the palace.
  1: ['把右下角的炮台拖到道路旁边', ({ meSkills }) => meSkills.items[2]],
  9: ['战场上的炮台也可以拖动，离道路越近越好'],
  17: ['击败怪物获得银币，还会给对方增加库存'],
  25: ['银币可以升级右侧的科技', ({ meTechs }) => meTechs.items[0]],
};

const UNSTABLE_TEXT = '网络不稳定，等待连接…';
/** Seconds after which the player is told what the game is waiting for. */
const CONFIRMATION_HINT_DELAY = 2;
/** Seconds for which the battle stays visible before the result appears. */
const RESULT_DELAY = 1.1;

/** Lists the cannons of a side, from its last cell to the first. */
const listCannons = ({ grid }: Side): string =>
  grid.cells
    .flatMap(({ cannon, x, y }) => (cannon ? `${cannon.id}_${x}_${y}` : []))
    .reverse()
    .join();

/** Closes dialogs that make no sense after the match. */
function closeDialogs(): void {
  game.yesOrNo?.close();
  game.hezongSet?.close();
}

/** A match that the player takes part in, either on a server or against the computer. */
class LiveBattle {
  readonly scene = new BattleScene();
  readonly #referee: Referee;
  readonly #live: LiveMatch;
  readonly #touches: FieldTouches;
  /** Whether the first frame has arrived. */
  #hasBegun = false;
  /** Whether the referee has been told that a side has lost by the rules. */
  #defeatReported = false;
  readonly #isFirstMatch = !PlayerInfo.pvpRecord && !PlayerInfo.loadUserData('pvpRecord');
  #hintedSecond = 0;
  /** Whether the result is final or the match was abandoned. */
  #isOver = false;

  constructor(record: MatchRecord, referee: Referee) {
    const { scene } = this;
    const { parts, window } = scene;
    const send: Referee['send'] = (input) => referee.send(input);
    this.#referee = referee;
    this.#live = new LiveMatch(record, scene);
    const { match } = this.#live;
    const [me, opponent] = referee.me === 1 ? match.sides : [match.sides[1], match.sides[0]];
    scene.show(match, referee.me, send);
    this.#touches = new FieldTouches(scene.viewOf(me).field, send, () => match.time > 0 && !match.loser);
    showDetailsOnTap(scene.viewOf(opponent).field, (cell) => scene.showDetails(cell));
    parts.surrender.active = false;
    parts.surrender.tapped = () => this.#askToSurrender();

    const nothing = () => {};
    referee.listener = {
      bansChanged: nothing,
      countdown: nothing,
      battleStarts: nothing,
      frameArrived: (frame) => {
        if (!this.#hasBegun) markRunning(record, referee.matchId);
        this.#hasBegun = true;
        this.#live.receive(frame);
      },
      serverSilent: () => showMessage(this.#hasBegun ? UNSTABLE_TEXT : '等待对手加载中', 2),
      ended: (end) => this.#end(end),
      cancelled: (reason, opponentLeft) => this.#cancel(reason, opponentLeft),
      connectionLost: (reason) => this.#handleLostConnection(reason),
    };
    const release = host.lifecycle.onBack?.(() => {
      if (game.yesOrNo) game.yesOrNo.close();
      else if (!this.#isOver) this.#askToSurrender();
    });
    window.onClosed(() => {
      this.#isOver = true;
      release?.();
      referee.leave();
    });
    eachTick(window, () => this.#tick());
    referee.battleReady(match);
  }

  #tick(): void {
    const { match } = this.#live;
    if (!this.#isOver) {
      this.#touches.tick();
      this.#referee.tick();
      this.#live.tick();
    }
    this.scene.parts.surrender.active = match.time >= SURRENDER_FROM && !this.#isOver;
    this.scene.tick();
    // Several frames can arrive at once, so the time may skip the beginning of a second.
    if (this.#isFirstMatch) this.#showHint(Math.floor(match.time / SECOND));
    if (!match.loser || this.#defeatReported || this.#isOver) return;
    this.#reportDefeatOnce(match.loser);
    if (this.#isOver) return;
    if (match.loser !== this.#referee.me) markWon();
    // The opponent's game may be in the background and take a while.
    after(CONFIRMATION_HINT_DELAY, () => !this.#isOver && showMessage('等待对方确认…', 3));
  }

  #reportDefeatOnce(loser: PlayerNumber): void {
    if (this.#defeatReported) return;
    this.#defeatReported = true;
    this.#reportDefeat(loser, false);
  }

  #reportDefeat(loser: PlayerNumber, surrendered: boolean): void {
    const { match } = this.#live;
    const side = match.sides[loser - 1];
    const { other } = side;
    this.#sendAnalytics('pvpEnd', {
      p: loser,
      hp: side.hp,
      kc: side.stock,
      mn: side.monsterCount,
      yb: side.silver,
      rs: Number(surrendered),
      t: match.reason ?? '-1',
      gt: String(match.time),
      b: listCannons(side),
      ob: listCannons(other),
      oyb: other.silver,
      ohp: other.hp,
      okc: other.stock,
      omn: other.monsterCount,
    });
    this.#referee.reportLoss(loser, surrendered);
  }

  /** Sends a report. Matches against the computer aren't reported. */
  #sendAnalytics(kind: string, data: unknown): void {
    if (!this.#live.record.isDanji) Net.errorReport(kind, data);
  }

  #showHint(second: number): void {
    if (second === this.#hintedSecond || !HINTS[second]) return;
    this.#hintedSecond = second;
    const [text, button] = HINTS[second];
    if (button) showMessageAt(button(this.scene.parts), text, 4);
    else showMessage(text, 4);
  }

  #askToSurrender(): void {
    Main.open('yesOrNo', {
      title: '是否认输',
      text: ranks.stars() > 1 ? '认输后不会获得奖励\n并且段位将扣除1星' : '认输后不会获得奖励',
      yes: '确定认输',
      onYes: () => {
        if (this.#isOver || this.#live.match.loser) showMessage('游戏已结束');
        else this.#reportDefeat(this.#referee.me, true);
      },
    });
  }

  #end(end: MatchEnd): void {
    if (this.#isOver) return;
    // Apply the frames that arrived before the end, possibly while the game was in the background.
    this.#live.tick();
    this.#isOver = true;
    const { match, record } = this.#live;
    // If the match was already decided, a later surrender or disconnect doesn't change the result.
    if (match.loser && (end.surrendered || end.note)) end = { loser: match.loser, surrendered: false };
    // Report the result even if it is already decided: the server compares the reports of both players.
    if (!end.surrendered) this.#reportDefeatOnce(match.loser ?? end.loser);
    const won = end.loser !== this.#referee.me;
    const note = end.note ?? (end.surrendered && (won ? '对方认输' : '我方认输'));
    if (note) showMessage(note, 2);
    if (!match.loser) record.gone = end.loser;
    closeDialogs();
    const settled = settle(record, won);
    this.#sendAnalytics('ppRec', record);
    const { scene } = this;
    const { window } = scene;
    scene.showDefeat(end.loser);
    if (!won) prepareGreyPopup();
    tween(window)
      .wait(RESULT_DELAY)
      .call(() => {
        Main.open('pvpEndGame', { ...end, match, won, settled });
        // Keep the battlefield visible behind the result.
        if (game.pvpEndGame) game.pvpEndGame.onClosed(() => window.close());
        else window.close();
      })
      .start();
  }

  #cancel(reason: string, opponentLeft?: boolean): void {
    if (this.#isOver) return;
    discardMatch(this.#live.record);
    this.#sendAnalytics('pvpError', reason);
    this.#leave(reason, opponentLeft);
  }

  #leave(reason: string, opponentLeft?: boolean): void {
    this.#isOver = true;
    showMessage(reason, 2);
    closeDialogs();
    this.scene.window.close(opponentLeft ? continueSearch : undefined);
  }

  /**
   * Handles a lost connection. A player who goes offline has left the match, but a match whose server stops doesn't
   * count. Only the server can tell which of the two has happened.
   */
  #handleLostConnection(reason: string): void {
    if (!this.#hasBegun) {
      this.#cancel(reason);
      return;
    }
    showMessage(UNSTABLE_TEXT, 2);
    const { me, matchId } = this.#referee;
    askForResult(matchId, (result) => {
      if (this.#isOver) return;
      // The match may have been decided while the game was in the background.
      this.#live.tick();
      if (result === 'won') this.#end({ loser: me === 1 ? 2 : 1, surrendered: false, note: '您已获胜' });
      else if (this.#live.match.loser || result === 'left') this.#end({ loser: me, surrendered: false, note: reason });
      else if (result === 'cancelled') this.#cancel('对战已取消，不计胜负');
      // Keep the match marked as running until a server can tell its result.
      else this.#leave(reason);
    });
  }
}

export const liveBattle = (record: MatchRecord, referee: Referee): GameWindow =>
  new LiveBattle(record, referee).scene.window;
