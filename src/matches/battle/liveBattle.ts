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
import { seekOn } from '../lobby/pvpWindow.ts';
import { askServer } from '../net/askServer.ts';
import { LiveMatch } from '../play/liveMatch.ts';
import type { MatchEnd, Referee } from '../play/referee.ts';
import { beginMatch, dropMatch, settle, winMatch } from '../play/settle.ts';
import type { BattleParts } from './battleLayout.ts';
import { BattleScene } from './battleScene.ts';
import { askOnTap, FieldTouches } from './fieldTouches.ts';
import { say, sayBy } from './say.ts';

/** Nobody gives up by mistake in the first half minute: the button comes after it. */
const SURRENDER_FROM = 30 * SECOND;
/** Whoever fights for the first time reads what to do, by the second of the match; some of it speaks of a button. */
const HINTS: Readonly<Record<number, readonly [text: string, button?: (parts: BattleParts) => Node]>> = {
  // Above the cannon itself it would hide the palace.
  1: ['把右下角的炮台拖到道路旁边', ({ meSkills }) => meSkills.items[2]],
  9: ['战场上的炮台也可以拖动，离道路越近越好'],
  17: ['击败怪物获得银币，还会给对方增加库存'],
  25: ['银币可以升级右侧的科技', ({ meTechs }) => meTechs.items[0]],
};

const UNEASY = '网络不稳定，等待连接…';
/** Seconds after which the player hears what he waits for. */
const DOUBT = 2;
/** Seconds in which the end sinks in. */
const LAST_LOOK = 1.1;

/** The cannons of a side, from its last cell to the first. */
const cannonsOf = ({ grid }: Side): string =>
  grid.list
    .flatMap(({ cannon, x, y }) => (cannon ? `${cannon.id}_${x}_${y}` : []))
    .reverse()
    .join();

/** What was asked during the match has no answer after it. */
function closeQuestions(): void {
  game.yesOrNo?.close();
  game.hezongSet?.close();
}

/** A match that the player fights, on whoever's frames it runs. */
class LiveBattle {
  readonly scene = new BattleScene();
  readonly #referee: Referee;
  readonly #live: LiveMatch;
  readonly #touches: FieldTouches;
  /** The first frame has come. */
  #begun = false;
  /** One side has lost by the rules: whoever runs the match has been told. */
  #told = false;
  readonly #isFirst = !PlayerInfo.pvpRecord && !PlayerInfo.loadUserData('pvpRecord');
  #hinted = 0;
  /** The referee has decided, or there is none any more. */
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
      breaks: (why, letDown) => this.#break(why, letDown),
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
    // The other phone may be hidden.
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
    this.#referee.lost(loser, surrendered);
  }

  /** Only matches between two players are worth a report. */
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
    // What came before the end belongs to the match, also while nobody looked.
    this.#live.tick();
    this.#over = true;
    const { match, record } = this.#live;
    // Beaten is beaten, whatever became of a player or his line afterwards.
    if (match.loser && (end.surrendered || end.note)) end = { loser: match.loser, surrendered: false };
    // Whoever runs the match compares, also when it has been decided.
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
        // The battlefield stays behind the result.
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
    this.scene.room.close(letDown ? seekOn : undefined);
  }

  /** Either the line or the server has gone. Whoever pulls his plug has left; nobody pays for a server that stops. */
  #lose(why: string): void {
    if (!this.#begun) {
      this.#break(why);
      return;
    }
    say(UNEASY, 2);
    const { me, mark } = this.#referee;
    askServer(mark, (end) => {
      if (this.#over) return;
      // It may have been decided while nobody looked.
      this.#live.tick();
      if (end === 'won') this.#end({ loser: me === 1 ? 2 : 1, surrendered: false, note: '您已获胜' });
      else if (this.#live.match.loser || end === 'left') this.#end({ loser: me, surrendered: false, note: why });
      else if (end === 'off') this.#break('对战已取消，不计胜负');
      // The mark stays until a server can be asked.
      else this.#leave(why);
    });
  }
}

export const liveBattle = (record: MatchRecord, referee: Referee): GameWindow =>
  new LiveBattle(record, referee).scene.room;
