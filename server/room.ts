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
/** Maximum time to wait for both players to enter the room or to load the battle. */
const PATIENCE = 15 * SECOND;
/**
 * Time to wait for the second report after one player reports a defeat or a victory. Both devices finish at about the
 * same time. A player who reports their own defeat is believed without a second report.
 */
const CONFIRMED = { defeat: SECOND, victory: 3 * SECOND };
/** A player who sends nothing for this long during a battle has left. */
const SILENCE = 30 * SECOND;
/** Frame by which both devices must have reported the result, even one that was in the background at the time limit. */
const LAST = (matchSetup.timeLimit * SECOND + SILENCE) / FRAME;
/** Maximum number of frames to send at once after a delayed timer. */
const MOST_AT_ONCE = 30;

/** If both connections break within this time, the network is the cause and neither player has left. */
export const SAME_FAILURE_MS = SECOND;

const DISPUTED = '对战数据异常';

export interface Guest {
  entry: Entry;
  /** Hash of the rules that the player's game uses. Both guests of a room have the same. */
  rules: string;
  /** Secret match id of this player. It identifies them when they reconnect. */
  match: string;
  say(text: string): void;
}

/** Result of the match, as reported by one device. */
interface Report {
  loser: PlayerNumber;
  /** Checksum of the final match state. */
  sum: unknown;
}

type State = 'coming' | 'banning' | 'loading' | 'battle' | 'over';

const PLAYERS = [1, 2] as const;
const other = (player: PlayerNumber): PlayerNumber => (player === 1 ? 2 : 1);

/** Runs a match between two players: bans in turn, then 60 frames per second until the result is known. */
export class Room {
  readonly #guests: Readonly<Record<PlayerNumber, Guest>>;
  readonly #clock: Clock;
  /**
   * Called with the loser, or without one if there is no result. Called again without a loser if it turns out that the
   * connections broke and nobody has left.
   */
  readonly #closed: (loser?: PlayerNumber) => void;
  #state: State = 'coming';
  #timer: (() => void) | undefined;
  /** Players who have entered or finished loading. Reset in each state. */
  #there = new Set<PlayerNumber>();
  #turn: PlayerNumber = 1;
  readonly #bans: Record<PlayerNumber, number[]> = { 1: [], 2: [] };
  readonly #inputs = new FrameBuilder();
  #begin = 0;
  #recording: Recording | undefined;
  readonly #reports: Partial<Record<PlayerNumber, Report>> = {};
  readonly #heard: Record<PlayerNumber, number> = { 1: 0, 2: 0 };
  /** Whether the match is being replayed to find the loser. Meanwhile silent players don't count as gone. */
  #judging = false;
  /** Player who left the battle, and when. */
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

  /** Closes the room if a player isn't ready in time. */
  #waitForBoth(): void {
    this.#wait(PATIENCE, () => {
      for (const player of PLAYERS) {
        if (this.#there.has(player)) this.#tell(player, 'playerLeaveRoom', undefined);
        else this.#tell(player, 'errorOut', '加载超时');
      }
      this.#close();
    });
  }

  /** Marks a player as ready. Returns true once both are. */
  #both(player: PlayerNumber): boolean {
    this.#there.add(player);
    return this.#there.size === 2;
  }

  /** Handles a message from a player, if it fits the current state. */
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

  /** Sends all frames that are due. */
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
      // The server itself was delayed and couldn't receive anything. Don't count that time as silence of the players.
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
    // If both players are silent, the network is the cause and nobody has left.
    if (now - Math.max(one, two) > SILENCE) this.cancel('双方均已掉线，本局不计胜负');
    else if (Math.abs(one - two) > SILENCE) this.leave(one < two ? 1 : 2);
  }

  /** Returns when a player last sent something. After reporting the result, a player doesn't have to send anything. */
  #lastWord(player: PlayerNumber, now: number): number {
    return this.#reports[player] ? now : this.#heard[player];
  }

  /* The end */

  /**
   * Handles a reported result. Compares the checksums even if the second report comes late, to log matches that were
   * out of sync.
   */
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

  /** Replays the match to find the loser, because the reports contradict each other or there is only one. */
  async #settle(): Promise<void> {
    this.#timer?.();
    this.#judging = true;
    const verdict = await judge(this.#recording!.whole(), this.#guests[1].rules);
    this.#judging = false;
    if (this.#state !== 'battle') return;
    const [teller, another] = PLAYERS.filter((player) => this.#reports[player]);
    if (verdict === 1 || verdict === 2) this.#end({ player: verdict });
    else if (another) this.cancel(DISPUTED);
    // The match isn't over, so its only report is false: the player who sent it loses. If the replay failed, the battle
    // continues until the other player reports, too, or has been silent for too long.
    else if (verdict === 'open') this.#end({ player: teller, taopao: true, showEnd: true });
  }

  #end(end: Pushes['gameEnd']): void {
    this.#tellBoth('gameEnd', end);
    this.#close(end.player);
  }

  /** Ends the match without a result. */
  cancel(why: string): void {
    if (this.#state === 'over') return;
    this.#tellBoth('errorOut', why);
    this.#close();
  }

  /** Handles a player who has left or stopped sending. */
  leave(player: PlayerNumber): void {
    if (this.#state === 'over') return;
    if (this.#state !== 'battle') {
      this.#tell(other(player), 'playerLeaveRoom', undefined);
      this.#close();
      return;
    }
    // A player who has already reported the result may disconnect; the report still counts.
    if (this.#reports[player]) return;
    const there = other(player);
    if (this.#reports[there]?.loser === there) this.#end({ player: there });
    else {
      this.#gone = { player, at: this.#clock.now() };
      this.#end({ player, taopao: true, showEnd: true });
    }
  }

  /**
   * Handles a lost connection. If the other player's connection broke at the same time, the network is the cause and
   * the match has no result.
   */
  connectionLost(player: PlayerNumber): void {
    const gone = this.#gone;
    this.leave(player);
    if (gone?.player === other(player) && this.#clock.now() - gone.at < SAME_FAILURE_MS) this.#closed();
  }

  #close(loser?: PlayerNumber): void {
    this.#state = 'over';
    this.#recording = undefined;
    this.#timer?.();
    this.#closed(loser);
  }
}
