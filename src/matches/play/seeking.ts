import { random } from '../../core/chance.ts';
import { matchLevel } from '../../core/matchLevel.ts';
import { tip } from '../../core/tip.ts';
import { type MatchSetup, rankOf } from '../../data/matches.ts';
import { after, type Cancel } from '../../engine/clock.ts';
import { host } from '../../host/index.ts';
import { settings } from '../../settings.ts';
import { GameAudio, Global, PlayerInfo } from '../../singletons.ts';
import { endBy, hasServer } from '../net/askServer.ts';
import { Line, openSocket } from '../net/line.ts';
import { LEFT, Online } from '../net/online.ts';
import { rulesMark } from '../net/rulesMark.ts';
import { challenger } from './me.ts';
import { Practice } from './practice.ts';
import type { Referee } from './referee.ts';
import { tellLeft } from './settle.ts';

/** Seconds that a server has to answer. Before it tells how a match has ended it waits for one itself. */
const ANSWER = 2;
/** From so many seconds on, and then with this chance each second, the computer may play. */
const ALONE = 3;
const PATIENT = { beginner: 6, others: 12 };
const CHANCE = 0.3;
const READY = 0.3;
const UNANSWERED = 5;
/** A refusal holds so long. */
const BLOCKED = 10;

let refusal: string | undefined;

function refuse(text: string): void {
  refusal = text;
  tip(text, 2);
  after(BLOCKED, () => {
    refusal = undefined;
  });
}

/** Somebody is there, and it is about to begin. */
function countDown(seconds: number): void {
  GameAudio?.playEff('pvp_daojishi');
  tip(`准备开始${seconds}`);
}

export interface SeekingEvents {
  /** Somebody is there: nobody can turn back. */
  found(): void;
  meets(referee: Referee): void;
  /** Back to the lobby; whoever was let down by his opponent seeks on. */
  fails(letDown?: boolean): void;
}

let running: Seeking | undefined;
/** Nobody can stop listening to a host: all searches have the same ears. */
let heard: typeof host | undefined;

function listen(): void {
  if (heard === host) return;
  heard = host;
  host.lifecycle.onHide(() => running?.hide());
  host.lifecycle.onShow(() => running?.show());
}

/** One attempt to find an opponent: on the server, or else the computer. All its timers end with it. */
export class Seeking {
  /** Since it began. */
  seconds = 0;
  readonly #events: SeekingEvents;
  readonly #timers = new Set<Cancel>();
  #line: Line | undefined;
  #found = false;
  /** The player looks elsewhere. */
  #hidden = false;
  /** When the server was first asked for the computer. */
  #asked: number | undefined;
  #over = false;

  constructor(events: SeekingEvents) {
    this.#events = events;
    running = this;
    listen();
    if (hasServer()) this.#connect();
    else if (Global.test) this.#after(READY, () => this.#meetComputer());
    this.#after(1, () => this.#tick());
  }

  #after(seconds: number, action: () => void): void {
    const cancel = after(seconds, () => {
      this.#timers.delete(cancel);
      action();
    });
    this.#timers.add(cancel);
  }

  #tick(): void {
    this.seconds++;
    if (this.#found) return;
    this.#after(1, () => this.#tick());
    if (this.#hidden) return;
    const patience = matchLevel() <= 2 ? PATIENT.beginner : PATIENT.others;
    if (this.seconds < (this.#line ? patience : ALONE) || random() >= CHANCE) return;
    this.#asked ??= this.seconds;
    // Who was asked and doesn't answer isn't there any more.
    if (this.#line && this.seconds - this.#asked < UNANSWERED) this.#line.send('player_changeDanJi', '');
    else this.#meetComputer();
  }

  /** Nobody shall meet a player who isn't there. */
  hide(): void {
    if (this.#found || !this.#line) return;
    this.#hidden = true;
    this.#line.close();
  }

  show(): void {
    if (!this.#hidden) return;
    this.#hidden = false;
    this.#connect();
  }

  #connect(): void {
    this.#asked = undefined;
    const { userData } = PlayerInfo;
    const { id } = userData;
    const { online: match } = userData.pvpData;
    const { entry } = challenger();
    const { name, ...rest } = entry;
    const line = new Line(
      openSocket!,
      settings.pvpServer,
      id,
      () => line.send('login', { id, name, rules: rulesMark, match }),
      // A line that never stood isn't lost.
      () => (answered ? this.#lose('您掉线了') : this.#alone()),
    );
    this.#line = line;
    let answered = false;
    this.#after(match ? ANSWER + 1 : ANSWER, () => {
      if (!answered && this.#line === line) this.#alone();
    });
    Object.assign(line.handlers, {
      userInfo: (answer) => {
        const { canEnter, msg } = answer;
        if (!canEnter && !msg) return;
        answered = true;
        tellLeft(endBy(match, answer));
        if (canEnter) {
          const more = { id, openId: userData.openId, expLv: matchLevel(), dw: rankOf(entry.lv).index };
          this.#after(READY, () => line.send('player_ready', { ...rest, ...more }));
        } else this.#refused(msg!);
      },
      findPlayer: () => this.#find(),
      start: countDown,
      startBP: countDown,
      playerChangeDanJi: (rules) => this.#meetComputer(rules),
      gameBanPick: (data) => this.#meet(new Online(line, data)),
      errorOut: (text) => this.#lose(text),
      playerLeaveRoom: () => this.#lose(LEFT, true),
    } satisfies Line['handlers']);
  }

  /** No server answers: the computer will do. */
  #alone(): void {
    this.#line?.close();
    this.#line = undefined;
  }

  #refused(text: string): void {
    this.#end();
    this.#line?.close();
    refuse(text);
    this.#events.fails();
  }

  #lose(text: string, letDown?: boolean): void {
    if (this.#over) return;
    this.#end();
    this.#line?.close();
    tip(text, 2);
    this.#events.fails(letDown);
  }

  #find(): void {
    if (this.#found) return;
    this.#found = true;
    this.#events.found();
  }

  #meetComputer(rules?: Partial<MatchSetup>): void {
    if (this.#found) return;
    this.#alone();
    this.#find();
    this.#after(1, () => this.#meet(new Practice(challenger(), rules)));
  }

  #meet(referee: Referee): void {
    this.#find();
    this.#end();
    this.#events.meets(referee);
  }

  #end(): void {
    this.#over = true;
    running = undefined;
    for (const cancel of this.#timers) cancel();
    this.#timers.clear();
  }

  /** False while there is no way back. */
  cancel(): boolean {
    if (this.#found || this.seconds < 1) return false;
    this.#end();
    this.#line?.send('player_leaveRoom', '');
    this.#line?.close();
    return true;
  }
}

/** Looks for an opponent; nothing while the server wants to be left alone. */
export function seek(events: SeekingEvents): Seeking | undefined {
  if (!refusal) return new Seeking(events);
  tip(refusal, 2);
  return undefined;
}
