import { isRecord } from '../src/core/shape.ts';
import { matchKinds, matchSetup } from '../src/data/matches.ts';
import { choose, START, TURN } from '../src/matches/core/bans.ts';
import type { Entry } from '../src/matches/core/entry.ts';
import { FrameBuilder, type PlayerNumber, SEED_PLACES } from '../src/matches/core/frame.ts';
import { numbered, type Pushes, pushText } from '../src/matches/net/protocol.ts';
import type { Clock } from './clock.ts';
import { readInput } from './inputs.ts';
import { judge } from './judge.ts';
import { Recording } from './recording.ts';

const SECOND = 1000;
const FRAME = SECOND / 60;
/** Nobody waits longer for the other one to come into the room, or to load the battle. */
const PATIENCE = 15 * SECOND;
/** Both phones come to the end at about the same time. Whoever owns up to his defeat needs no witness. */
const CONFIRMED = { defeat: SECOND, victory: 3 * SECOND };
/** Who says nothing for so long in a battle has left it. */
const SILENCE = 30 * SECOND;
/** By this frame both phones have told how the match has ended, also one that was hidden at its limit. */
const LAST = (matchSetup.timeLimit * SECOND + SILENCE) / FRAME;
/** After a late timer frames come no faster than this. */
const MOST_AT_ONCE = 30;

/** Two lines that break within so long have broken for the same reason. */
export const TOGETHER = SECOND;

const DISPUTED = '对战数据异常';

export interface Guest {
  entry: Entry;
  /** Mark of those that he plays by; both guests of a room have the same. */
  rules: string;
  /** His own mark of the match, which nobody else knows: whoever names it is him. */
  match: string;
  say(text: string): void;
}

/** What a phone says of the end. */
interface Report {
  loser: PlayerNumber;
  /** Over all that the match has come to. */
  sum: unknown;
}

type State = 'coming' | 'banning' | 'loading' | 'battle' | 'over';

const PLAYERS = [1, 2] as const;
const other = (player: PlayerNumber): PlayerNumber => (player === 1 ? 2 : 1);

/** Two players and their match: bans in turn, then a frame every sixtieth of a second, until both know who has lost. */
export class Room {
  readonly #guests: Readonly<Record<PlayerNumber, Guest>>;
  readonly #clock: Clock;
  /** Hears who has lost, if anybody has; once more where it turns out that nobody has left. */
  readonly #closed: (loser?: PlayerNumber) => void;
  #state: State = 'coming';
  #timer: (() => void) | undefined;
  /** Who has come or loaded; anew in each state. */
  #there = new Set<PlayerNumber>();
  #turn: PlayerNumber = 1;
  readonly #bans: Record<PlayerNumber, number[]> = { 1: [], 2: [] };
  readonly #inputs = new FrameBuilder();
  #begin = 0;
  #recording: Recording | undefined;
  readonly #reports: Partial<Record<PlayerNumber, Report>> = {};
  readonly #heard: Record<PlayerNumber, number> = { 1: 0, 2: 0 };
  /** The frames are asked who has lost. Whose match is over has nothing to say meanwhile, and hasn't left it. */
  #judging = false;
  /** Whoever has left the battle, and when. */
  #gone: { player: PlayerNumber; at: number } | undefined;

  constructor(one: Guest, two: Guest, clock: Clock, closed: (loser?: PlayerNumber) => void) {
    this.#guests = { 1: one, 2: two };
    this.#clock = clock;
    this.#closed = closed;
    for (const player of PLAYERS) {
      const [a, b] = [one.entry, two.entry];
      this.#tell(player, 'gameBanPick', {
        index: player === 1 ? 0 : 1,
        name1: a.name,
        name2: b.name,
        lv1: a.lv,
        lv2: b.lv,
        zs1: a.zs,
        zs2: b.zs,
      });
    }
    this.#waitForBoth();
  }

  get over(): boolean {
    return this.#state === 'over';
  }

  #tell<Action extends keyof Pushes>(player: PlayerNumber, action: Action, data: Pushes[Action]): void {
    this.#guests[player].say(pushText(action, data));
  }

  #tellBoth<Action extends keyof Pushes>(action: Action, data: Pushes[Action]): void {
    const text = pushText(action, data);
    for (const player of PLAYERS) this.#guests[player].say(text);
  }

  #wait(ms: number, action: () => void): void {
    this.#timer?.();
    this.#timer = this.#clock.after(ms, action);
  }

  #enter(state: State): void {
    this.#state = state;
    this.#there = new Set();
  }

  /** Who isn't there in time has let the other one down. */
  #waitForBoth(): void {
    this.#wait(PATIENCE, () => {
      for (const player of PLAYERS) {
        if (this.#there.has(player)) this.#tell(player, 'playerLeaveRoom', undefined);
        else this.#tell(player, 'errorOut', '加载超时');
      }
      this.#close();
    });
  }

  /** True once both have done so. */
  #both(player: PlayerNumber): boolean {
    this.#there.add(player);
    return this.#there.size === 2;
  }

  /** What a guest says, when it is the time for it. */
  hear(player: PlayerNumber, action: string, msg: unknown): void {
    this.#heard[player] = this.#clock.now();
    if (action === 'gameBPLoaded' && this.#state === 'coming') {
      if (this.#both(player)) this.#startBans();
    } else if (this.#state === 'banning' && player === this.#turn) {
      if (action === 'playerBanPick') this.#choose(player, Number(msg));
      else if (action === 'playerBanPickOk') this.#endTurn();
    } else if (action === 'gameLoaded' && this.#state === 'loading') {
      if (this.#both(player)) this.#startBattle();
    } else if (this.#state === 'battle') {
      if (action === 'game_end') this.#report(player, msg);
      const input = readInput(action, msg, this.#guests[player].entry);
      if (input) this.#inputs.put(player, input);
    } else if (this.over && action === 'game_end') this.#report(player, msg);
  }

  /* Bans */

  #lists() {
    return { bp1: this.#bans[1], bp2: this.#bans[2] };
  }

  #startBans(): void {
    this.#enter('banning');
    this.#tellBoth('gameBPInto', undefined);
    this.#countTurn(TURN);
  }

  #countTurn(left: number): void {
    this.#tellBoth('waitBP', left);
    this.#wait(SECOND, () => {
      if (left > 1) this.#countTurn(left - 1);
      else this.#endTurn();
    });
  }

  #choose(player: PlayerNumber, kind: number): void {
    if (!matchKinds[kind - 1] || this.#bans[other(player)].includes(kind)) return;
    this.#bans[player] = choose(this.#bans[player], kind, matchSetup.bpNum);
    this.#tellBoth('playerBanPic', this.#lists());
  }

  #endTurn(): void {
    const player = this.#turn;
    const free = matchKinds.map((_, at) => at + 1).filter((kind) => !this.#bans[other(player)].includes(kind));
    if (this.#bans[player].length === 0) this.#bans[player] = [free[Math.floor(Math.random() * free.length)]];
    this.#tellBoth('banPicEnd', { player, ...this.#lists() });
    if (player === 1) {
      this.#turn = 2;
      this.#countTurn(TURN);
    } else this.#countDown(START - 1);
  }

  #countDown(left: number): void {
    this.#state = 'loading';
    this.#wait(SECOND, () => {
      if (left === 0) this.#openBattle();
      else {
        this.#tellBoth('startBP', left);
        this.#countDown(left - 1);
      }
    });
  }

  /* The battle */

  #openBattle(): void {
    this.#enter('loading');
    const { timeLimit, monsterMax, monsterJGPer, boxConfig, monsterData } = matchSetup;
    const [player1, player2] = [this.#guests[1].entry, this.#guests[2].entry];
    const rs = Math.floor(Math.random() * SEED_PLACES);
    const rules = { rs, monsterMax, monsterJGPer, boxConfig, monsterData, ...this.#lists() };
    this.#recording = new Recording({ ...rules, gameTimeLimit: timeLimit, player1, player2, isPlayer1: true });
    const start = { ...rules, timeLimit, at: Date.now(), ...numbered(player1, 1), ...numbered(player2, 2) };
    for (const player of PLAYERS) this.#tell(player, 'gameStart', { ...start, match: this.#guests[player].match });
    this.#waitForBoth();
  }

  #startBattle(): void {
    this.#enter('battle');
    this.#timer?.();
    this.#begin = this.#clock.now();
    for (const player of PLAYERS) this.#heard[player] = this.#begin;
  }

  /** Sends the frames that are due. */
  pump(now: number): void {
    if (this.#state !== 'battle') return;
    const recording = this.#recording!;
    const due = Math.floor((now - this.#begin) / FRAME) + 1;
    if (due > LAST) {
      this.cancel(DISPUTED);
      return;
    }
    const late = due - recording.length - MOST_AT_ONCE;
    if (late > 0) {
      // While the server slept, it could hear nobody.
      this.#begin += late * FRAME;
      for (const player of PLAYERS) this.#heard[player] = Math.min(now, this.#heard[player] + late * FRAME);
    }
    for (let left = Math.min(due - recording.length, MOST_AT_ONCE); left > 0; left--) {
      const frame = { data: this.#inputs.build(Math.floor(Math.random() * SEED_PLACES)) };
      recording.add(frame);
      this.#tellBoth('gameUpdate', frame);
    }
    if (this.#judging) return;
    const [one, two] = [this.#lastWord(1, now), this.#lastWord(2, now)];
    // Where neither says anything, something on their way has gone, and nobody has left.
    if (now - Math.max(one, two) > SILENCE) this.cancel('双方均已掉线，本局不计胜负');
    else if (Math.abs(one - two) > SILENCE) this.leave(one < two ? 1 : 2);
  }

  /** When a player has last said something. Who has told how it ended needs no more words. */
  #lastWord(player: PlayerNumber, now: number): number {
    return this.#reports[player] ? now : this.#heard[player];
  }

  /* The end */

  /** Both phones compute the same, or the match has come apart: that is told also when the second one comes late. */
  #report(player: PlayerNumber, msg: unknown): void {
    if (!isRecord(msg) || this.#reports[player]) return;
    const loser = PLAYERS.find((one) => one === msg.player);
    if (msg.isRenshu === true) {
      if (loser === player && this.#state === 'battle') this.#end({ player, isRenshu: true });
      return;
    }
    if (!loser) return;
    const first = this.#reports[other(player)];
    this.#reports[player] = { loser, sum: msg.m };
    if (first && first.sum !== msg.m) console.warn('a match has come apart');
    if (this.#state !== 'battle') return;
    if (first?.loser === loser) this.#end({ player: loser });
    else if (first) void this.#settle();
    else if (loser === player) this.#wait(CONFIRMED.defeat, () => this.#end({ player }));
    else this.#wait(CONFIRMED.victory, () => void this.#settle());
  }

  /** One word stands against another, or alone: the frames tell the truth. */
  async #settle(): Promise<void> {
    this.#timer?.();
    this.#judging = true;
    const verdict = await judge(this.#recording!.whole(), this.#guests[1].rules);
    this.#judging = false;
    if (this.#state !== 'battle') return;
    const [teller, another] = PLAYERS.filter((player) => this.#reports[player]);
    if (verdict === 1 || verdict === 2) this.#end({ player: verdict });
    else if (another) this.cancel(DISPUTED);
    // Otherwise the silence of the other one tells, as in every battle.
    else if (verdict === 'open') this.#end({ player: teller, taopao: true, showEnd: true });
  }

  #end(end: Pushes['gameEnd']): void {
    this.#tellBoth('gameEnd', end);
    this.#close(end.player);
  }

  /** It costs nobody anything. */
  cancel(why: string): void {
    if (this.#state === 'over') return;
    this.#tellBoth('errorOut', why);
    this.#close();
  }

  /** A guest has gone, or says nothing any more. */
  leave(player: PlayerNumber): void {
    if (this.#state === 'over') return;
    if (this.#state !== 'battle') {
      this.#tell(other(player), 'playerLeaveRoom', undefined);
      this.#close();
      return;
    }
    // Who has told how it ended may go: his word is weighed without him.
    if (this.#reports[player]) return;
    const there = other(player);
    if (this.#reports[there]?.loser === there) this.#end({ player: there });
    else {
      this.#gone = { player, at: this.#clock.now() };
      this.#end({ player, taopao: true, showEnd: true });
    }
  }

  /** A line has broken. Where the other one has, too, something on their way has gone, and nobody has left. */
  lineBreaks(player: PlayerNumber): void {
    const gone = this.#gone;
    this.leave(player);
    if (gone?.player === other(player) && this.#clock.now() - gone.at < TOGETHER) this.#closed();
  }

  #close(loser?: PlayerNumber): void {
    this.#state = 'over';
    this.#recording = undefined;
    this.#timer?.();
    this.#closed(loser);
  }
}
