import { isRecord } from '../src/core/shape.ts';
import { matchKinds, matchSetup } from '../src/data/matches.ts';
import { choose, START, TURN } from '../src/matches/core/bans.ts';
import type { Entry } from '../src/matches/core/entry.ts';
import { FrameBuilder, type PlayerNumber, SEED_PLACES } from '../src/matches/core/frame.ts';
import { numbered, type Pushes, pushText } from '../src/matches/net/protocol.ts';
import type { Clock } from './clock.ts';
import { readInput } from './inputs.ts';

const SECOND = 1000;
const FRAME = SECOND / 60;
/** Nobody waits longer for the other one: to come into the room, to load the battle, or to agree on its end. */
const PATIENCE = 15 * SECOND;
/** Who says nothing for so long in a battle has left it. */
const SILENCE = 30 * SECOND;
/** By this frame both phones have told how the match has ended, also one that was hidden at its limit. */
const LAST = (matchSetup.timeLimit * SECOND + SILENCE) / FRAME;
/** After a late timer frames come no faster than this. */
const MOST_AT_ONCE = 30;

export interface Guest {
  entry: Entry;
  say(text: string): void;
  /** The room is over for him. */
  released(): void;
}

type State = 'coming' | 'banning' | 'loading' | 'battle' | 'over';

const other = (player: PlayerNumber): PlayerNumber => (player === 1 ? 2 : 1);

/** Two players and their match: bans in turn, then a frame every sixtieth of a second, until both know who has lost. */
export class Room {
  readonly #guests: Readonly<Record<PlayerNumber, Guest>>;
  readonly #clock: Clock;
  readonly #closed: () => void;
  #state: State = 'coming';
  #timer: (() => void) | undefined;
  /** Who has come, loaded, or reported; anew in each state. */
  #there = new Set<PlayerNumber>();
  #turn: PlayerNumber = 1;
  readonly #bans: Record<PlayerNumber, number[]> = { 1: [], 2: [] };
  readonly #inputs = new FrameBuilder();
  #begin = 0;
  #frames = 0;
  #lost: Pushes['gameEnd'] | undefined;
  /** Of the end as one phone has computed it. */
  #sum: unknown;
  readonly #heard: Record<PlayerNumber, number> = { 1: 0, 2: 0 };

  constructor(one: Guest, two: Guest, clock: Clock, closed: () => void) {
    this.#guests = { 1: one, 2: two };
    this.#clock = clock;
    this.#closed = closed;
    for (const player of [1, 2] as const) {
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
    this.#wait(PATIENCE, () => this.#break('对方加载超时'));
  }

  #tell<Action extends keyof Pushes>(player: PlayerNumber, action: Action, data: Pushes[Action]): void {
    this.#guests[player].say(pushText(action, data));
  }

  #tellBoth<Action extends keyof Pushes>(action: Action, data: Pushes[Action]): void {
    const text = pushText(action, data);
    for (const player of [1, 2] as const) this.#guests[player].say(text);
  }

  #wait(ms: number, action: () => void): void {
    this.#timer?.();
    this.#timer = this.#clock.after(ms, action);
  }

  #enter(state: State): void {
    this.#state = state;
    this.#there = new Set();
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
    }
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
    this.#bans[player] = choose(this.#bans[player], kind);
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
    const [a, b] = [this.#guests[1].entry, this.#guests[2].entry];
    this.#tellBoth('gameStart', {
      rs: Math.floor(Math.random() * SEED_PLACES),
      timeLimit,
      monsterMax,
      monsterJGPer,
      boxConfig,
      monsterData,
      ...this.#lists(),
      ...numbered(a, 1),
      ...numbered(b, 2),
    });
    this.#wait(PATIENCE, () => this.#break('对方加载超时'));
  }

  #startBattle(): void {
    this.#enter('battle');
    this.#timer?.();
    this.#begin = this.#clock.now();
    for (const player of [1, 2] as const) this.#heard[player] = this.#begin;
  }

  /** Sends the frames that are due. */
  pump(now: number): void {
    if (this.#state !== 'battle') return;
    const due = Math.floor((now - this.#begin) / FRAME) + 1;
    if (due > LAST) {
      this.#break('对战数据异常');
      return;
    }
    if (due - this.#frames > MOST_AT_ONCE) this.#begin += (due - this.#frames - MOST_AT_ONCE) * FRAME;
    for (let left = Math.min(due - this.#frames, MOST_AT_ONCE); left > 0; left--) {
      this.#frames++;
      this.#tellBoth('gameUpdate', { data: this.#inputs.build(Math.floor(Math.random() * SEED_PLACES)) });
    }
    const silent = ([1, 2] as const).find((player) => now - this.#heard[player] > SILENCE);
    if (silent) this.leave(silent);
  }

  /** A phone is believed when its own player has lost. The other one computes the same, or the match has come apart. */
  #report(player: PlayerNumber, msg: unknown): void {
    if (!isRecord(msg) || this.#there.has(player)) return;
    const both = this.#both(player);
    const same = this.#sum === msg.m;
    this.#sum = msg.m;
    if (Number(msg.player) === player) this.#lost = { player, isRenshu: msg.isRenshu === true };
    const lost = this.#lost;
    if (lost?.isRenshu) this.#end(lost);
    else if (both) {
      if (!same) console.warn('a match has come apart');
      if (lost) this.#end(lost);
      else this.#break('对战数据异常');
    } else if (lost) this.#wait(SECOND, () => this.#end(lost));
    else {
      const loser = other(player);
      const soon = this.#clock.now() + 2 * SECOND;
      this.#wait(PATIENCE, () => {
        // Who has played on since then hasn't left: one word against another.
        if (this.#heard[loser] > soon) this.#break('对战数据异常');
        else this.leave(loser);
      });
    }
  }

  #end(end: Pushes['gameEnd']): void {
    this.#tellBoth('gameEnd', end);
    this.#close();
  }

  #break(why: string): void {
    this.#tellBoth('errorOut', why);
    this.#close();
  }

  /** A guest has gone, or says nothing any more. */
  leave(player: PlayerNumber): void {
    if (this.#state === 'over') return;
    if (this.#state === 'battle') this.#end({ player, taopao: true, showEnd: true });
    else {
      this.#tell(other(player), 'playerLeaveRoom', undefined);
      this.#close();
    }
  }

  #close(): void {
    if (this.#state === 'over') return;
    this.#state = 'over';
    this.#timer?.();
    this.#closed();
    for (const player of [1, 2] as const) this.#guests[player].released();
  }
}
