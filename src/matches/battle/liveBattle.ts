import { ranks } from '../../core/matchRanks.ts';
import { after } from '../../engine/clock.ts';
import { eachTick } from '../../engine/component.ts';
import type { Node } from '../../engine/node.ts';
import { tween } from '../../engine/tween.ts';
import { host } from '../../host/index.ts';
import { game, Main, Net, PlayerInfo } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { readyGrey } from '../../ui/popup.ts';
import { SECOND } from '../core/constants.ts';
import type { MatchRecord } from '../core/entry.ts';
import type { PlayerNumber } from '../core/frame.ts';
import type { Side } from '../core/side.ts';
import { searchAgain } from '../lobby/pvpWindow.ts';
import { askServer } from '../net/askServer.ts';
import { LiveMatch } from '../play/liveMatch.ts';
import type { MatchEnd, Referee } from '../play/referee.ts';
import { beginMatch, dropMatch, settle, winMatch } from '../play/settle.ts';
import type { BattleParts } from './battleLayout.ts';
import { BattleScene } from './battleScene.ts';
import { askOnTap, FieldTouches } from './fieldTouches.ts';
import { say, sayBy } from './say.ts';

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

const UNEASY = '网络不稳定，等待连接…';
/** Seconds after which the player is told what the game is waiting for. */
const DOUBT = 2;
/** Seconds for which the battle stays visible before the result appears. */
const LAST_LOOK = 1.1;

/** Lists the cannons of a side, from its last cell to the first. */
const cannonsOf = ({ grid }: Side): string =>
  grid.list
    .flatMap(({ cannon, x, y }) => (cannon ? `${cannon.id}_${x}_${y}` : []))
    .reverse()
    .join();

/** Closes dialogs that make no sense after the match. */
function closeQuestions(): void {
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
  #begun = false;
  /** Whether the referee has been told that a side has lost by the rules. */
  #told = false;
  readonly #isFirst = !PlayerInfo.pvpRecord && !PlayerInfo.loadUserData('pvpRecord');
  #hinted = 0;
  /** Whether the result is final or the match was abandoned. */
  #over = false;

  constructor(record: MatchRecord, referee: Referee) {
    const { scene } = this;
    const { parts, room } = scene;
    const play: Referee['play'] = (input) => referee.play(input);
    this.#referee = referee;
    this.#live = new LiveMatch(record, scene);
    const { match } = this.#live;
    const [mine, other] = referee.me === 1 ? match.sides : [match.sides[1], match.sides[0]];
    scene.show(match, referee.me, play);
    this.#touches = new FieldTouches(scene.viewOf(mine).field, play, () => match.time > 0 && !match.loser);
    askOnTap(scene.viewOf(other).field, (cell) => scene.explain(cell));
    parts.surrender.active = false;
    parts.surrender.tapped = () => this.#askToSurrender();

    const nothing = () => {};
    referee.listener = {
      bans: nothing,
      count: nothing,
      begins: nothing,
      frame: (frame) => {
        if (!this.#begun) beginMatch(record, referee.mark);
        this.#begun = true;
        this.#live.frame(frame);
      },
      waits: () => say(this.#begun ? UNEASY : '等待对手加载中', 2),
      ends: (end) => this.#end(end),
      cancelled: (why, letDown) => this.#break(why, letDown),
      lost: (why) => this.#lose(why),
    };
    const release = host.lifecycle.onBack?.(() => {
      if (game.yesOrNo) game.yesOrNo.close();
      else if (!this.#over) this.#askToSurrender();
    });
    room.onClosed(() => {
      this.#over = true;
      release?.();
      referee.leave();
    });
    eachTick(room, () => this.#tick());
    referee.ready(match);
  }

  #tick(): void {
    const { match } = this.#live;
    if (!this.#over) {
      this.#touches.tick();
      this.#referee.tick();
      this.#live.tick();
    }
    this.scene.parts.surrender.active = match.time >= SURRENDER_FROM && !this.#over;
    this.scene.tick();
    if (this.#isFirst && match.time % SECOND === 0) this.#hint(match.time / SECOND);
    if (!match.loser || this.#told || this.#over) return;
    this.#tell(match.loser);
    if (this.#over) return;
    if (match.loser !== this.#referee.me) winMatch();
    // The opponent's game may be in the background and take a while.
    after(DOUBT, () => !this.#over && say('等待对方确认…', 3));
  }

  #tell(loser: PlayerNumber): void {
    if (this.#told) return;
    this.#told = true;
    this.#lost(loser, false);
  }

  #lost(loser: PlayerNumber, surrendered: boolean): void {
    const { match } = this.#live;
    const side = match.sides[loser - 1];
    const { other } = side;
    this.#report('pvpEnd', {
      p: loser,
      hp: side.hp,
      kc: side.stock,
      mn: side.monsterCount,
      yb: side.silver,
      rs: Number(surrendered),
      t: match.reason ?? '-1',
      gt: String(match.time),
      b: cannonsOf(side),
      ob: cannonsOf(other),
      oyb: other.silver,
      ohp: other.hp,
      okc: other.stock,
      omn: other.monsterCount,
    });
    this.#referee.reportLoss(loser, surrendered);
  }

  /** Sends a report. Matches against the computer aren't reported. */
  #report(kind: string, data: unknown): void {
    if (!this.#live.record.isDanji) Net.errorReport(kind, data);
  }

  #hint(second: number): void {
    if (second === this.#hinted || !HINTS[second]) return;
    this.#hinted = second;
    const [text, button] = HINTS[second];
    if (button) sayBy(button(this.scene.parts), text, 4);
    else say(text, 4);
  }

  #askToSurrender(): void {
    Main.open('yesOrNo', {
      title: '是否认输',
      text: ranks.stars() > 1 ? '认输后不会获得奖励\n并且段位将扣除1星' : '认输后不会获得奖励',
      yes: '确定认输',
      onYes: () => {
        if (this.#over || this.#live.match.loser) say('游戏已结束');
        else this.#lost(this.#referee.me, true);
      },
    });
  }

  #end(end: MatchEnd): void {
    if (this.#over) return;
    // Apply the frames that arrived before the end, possibly while the game was in the background.
    this.#live.tick();
    this.#over = true;
    const { match, record } = this.#live;
    // If the match was already decided, a later surrender or disconnect doesn't change the result.
    if (match.loser && (end.surrendered || end.note)) end = { loser: match.loser, surrendered: false };
    // Report the result even if it is already decided: the server compares the reports of both players.
    if (!end.surrendered) this.#tell(match.loser ?? end.loser);
    const won = end.loser !== this.#referee.me;
    const note = end.note ?? (end.surrendered && (won ? '对方认输' : '我方认输'));
    if (note) say(note, 2);
    if (!match.loser) record.gone = end.loser;
    closeQuestions();
    const settled = settle(record, won);
    this.#report('ppRec', record);
    const { scene } = this;
    const { room } = scene;
    scene.fall(end.loser);
    if (!won) readyGrey();
    tween(room)
      .wait(LAST_LOOK)
      .call(() => {
        Main.open('pvpEndGame', { ...end, match, won, settled });
        // Keep the battlefield visible behind the result.
        if (game.pvpEndGame) game.pvpEndGame.onClosed(() => room.close());
        else room.close();
      })
      .start();
  }

  #break(why: string, letDown?: boolean): void {
    if (this.#over) return;
    dropMatch(this.#live.record);
    this.#report('pvpError', why);
    this.#leave(why, letDown);
  }

  #leave(why: string, letDown?: boolean): void {
    this.#over = true;
    say(why, 2);
    closeQuestions();
    this.scene.room.close(letDown ? searchAgain : undefined);
  }

  /**
   * Handles a lost connection. A player who goes offline has left the match, but a match whose server stops doesn't
   * count. Only the server can tell which of the two has happened.
   */
  #lose(why: string): void {
    if (!this.#begun) {
      this.#break(why);
      return;
    }
    say(UNEASY, 2);
    const { me, mark } = this.#referee;
    askServer(mark, (end) => {
      if (this.#over) return;
      // The match may have been decided while the game was in the background.
      this.#live.tick();
      if (end === 'won') this.#end({ loser: me === 1 ? 2 : 1, surrendered: false, note: '您已获胜' });
      else if (this.#live.match.loser || end === 'left') this.#end({ loser: me, surrendered: false, note: why });
      else if (end === 'off') this.#break('对战已取消，不计胜负');
      // Keep the match marked as running until a server can tell its result.
      else this.#leave(why);
    });
  }
}

export const liveBattle = (record: MatchRecord, referee: Referee): GameWindow =>
  new LiveBattle(record, referee).scene.room;
