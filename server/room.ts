import { isRecord } from '../src/core/shape.ts';
import { matchKinds, matchSetup } from '../src/data/matches.ts';
import { COUNTDOWN_SECONDS, TURN_SECONDS, toggleBan } from '../src/matches/core/bans.ts';
import type { Entry } from '../src/matches/core/entry.ts';
import { FrameBuilder, type PlayerNumber, SEED_COUNT } from '../src/matches/core/frame.ts';
import { numbered, type Pushes, pushText } from '../src/matches/net/protocol.ts';
import { readInput } from './inputs.ts';
import { judge } from './judge.ts';
import { Recording } from './recording.ts';

const SECOND = 1000;
const FRAME = SECOND / 60;
/** Maximum time to wait for both players to enter the room or to load the battle. */
const READY_TIMEOUT = 15 * SECOND;
/**
 * Time to wait for the second report after one player reports a defeat or a victory. Both devices finish at about the
 * same time. A player who reports their own defeat is believed without a second report.
 */
const CONFIRMATION_TIMEOUT = { defeat: SECOND, victory: 3 * SECOND };
/** A player who sends nothing for this long during a battle has left. */
const SILENCE_TIMEOUT = 30 * SECOND;
/**
 * Frame at which a match without a result is cancelled. By then, even a device that was in the background at the time
 * limit has reported the result, and the opponent's device has had time to confirm it.
 */
const LAST_FRAME = (matchSetup.timeLimit * SECOND + SILENCE_TIMEOUT + CONFIRMATION_TIMEOUT.victory) / FRAME;
/** Maximum number of frames to send at once after a delayed timer. */
const MAX_FRAMES_AT_ONCE = 30;

/** If both connections break within this time, the network is the cause and neither player has left. */
export const SAME_FAILURE_MS = SECOND;

const DISPUTED = '对战数据异常';

/** A player of a match, as the room sees them. */
export interface Participant {
  entry: Entry;
  /** Hash of the rules that the player's game uses. Both participants of a room have the same. */
  rules: string;
  /** Secret match id of this player. It identifies them when they reconnect. */
  matchId: string;
  send(text: string): void;
}

/** Result of the match, as reported by one device. */
interface Report {
  loser: PlayerNumber;
  /** Checksum of the final match state. */
  sum: unknown;
}

/** `starting`: the countdown between the bans and the battle. */
type State = 'entering' | 'banning' | 'starting' | 'loading' | 'battle' | 'over';

const PLAYERS = [1, 2] as const;
const other = (player: PlayerNumber): PlayerNumber => (player === 1 ? 2 : 1);

/** Runs a match between two players: bans in turn, then 60 frames per second until the result is known. */
export class Room {
  readonly #participants: Readonly<Record<PlayerNumber, Participant>>;
  /**
   * Called with the loser, or without one if there is no result. Called again without a loser if it turns out that the
   * connections broke and nobody has left.
   */
  readonly #onClosed: (loser?: PlayerNumber) => void;
  /** Called with a player whose opponent has left before the battle. */
  readonly #onAbandoned: (player: PlayerNumber) => void;
  #state: State = 'entering';
  #timer: NodeJS.Timeout | undefined;
  /** Players who have entered or finished loading. Reset whenever the state changes. */
  #ready = new Set<PlayerNumber>();
  #turn: PlayerNumber = 1;
  readonly #bans: Record<PlayerNumber, number[]> = { 1: [], 2: [] };
  readonly #inputs = new FrameBuilder();
  /** Time of the first frame. It moves forward when the server is delayed. */
  #startedAt = 0;
  #recording: Recording | undefined;
  readonly #reports: Partial<Record<PlayerNumber, Report>> = {};
  readonly #lastMessageAt: Record<PlayerNumber, number> = { 1: 0, 2: 0 };
  /** The latest replay that looks for the loser. While it runs, silent players don't count as gone. */
  #replay: Promise<unknown> | undefined;
  /** Player who left the battle, and when. */
  #left: { player: PlayerNumber; at: number } | undefined;

  constructor(
    one: Participant,
    two: Participant,
    onClosed: (loser?: PlayerNumber) => void,
    onAbandoned: (player: PlayerNumber) => void = () => {},
  ) {
    this.#participants = { 1: one, 2: two };
    this.#onClosed = onClosed;
    this.#onAbandoned = onAbandoned;
    const [a, b] = [one.entry, two.entry];
    const players = { name1: a.name, name2: b.name, lv1: a.lv, lv2: b.lv, zs1: a.zs, zs2: b.zs };
    this.#send(1, 'gameBanPick', { index: 0, ...players });
    this.#send(2, 'gameBanPick', { index: 1, ...players });
    this.#waitUntilBothReady();
  }

  get isOver(): boolean {
    return this.#state === 'over';
  }

  #send<Action extends keyof Pushes>(player: PlayerNumber, action: Action, data: Pushes[Action]): void {
    this.#participants[player].send(pushText(action, data));
  }

  #sendToBoth<Action extends keyof Pushes>(action: Action, data: Pushes[Action]): void {
    const text = pushText(action, data);
    for (const player of PLAYERS) this.#participants[player].send(text);
  }

  /** Starts the room's only timer. It replaces the previous one. */
  #startTimer(ms: number, action: () => void): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(action, ms);
  }

  #setState(state: State): void {
    this.#state = state;
    this.#ready = new Set();
  }

  /** Closes the room if a player isn't ready in time. */
  #waitUntilBothReady(): void {
    this.#startTimer(READY_TIMEOUT, () => {
      for (const player of PLAYERS) {
        if (this.#ready.has(player)) this.#abandon(player);
        else this.#send(player, 'errorOut', '加载超时');
      }
      this.#close();
    });
  }

  /** Marks a player as ready. Returns true once both are. */
  #markReady(player: PlayerNumber): boolean {
    this.#ready.add(player);
    return this.#ready.size === 2;
  }

  /** Handles a message from a player, if it fits the current state. */
  receive(player: PlayerNumber, action: string, msg: unknown): void {
    this.#lastMessageAt[player] = performance.now();
    if (action === 'gameBPLoaded' && this.#state === 'entering') {
      if (this.#markReady(player)) this.#startBans();
    } else if (this.#state === 'banning' && player === this.#turn) {
      if (action === 'playerBanPick') this.#toggleBan(player, Number(msg));
      else if (action === 'playerBanPickOk') this.#endTurn();
    } else if (action === 'gameLoaded' && this.#state === 'loading') {
      if (this.#markReady(player)) this.#startBattle();
    } else if (this.#state === 'battle') {
      if (action === 'game_end') this.#handleReport(player, msg);
      const input = readInput(action, msg, this.#participants[player].entry);
      if (input) this.#inputs.add(player, input);
    } else if (this.isOver && action === 'game_end') this.#handleReport(player, msg);
  }

  /* Bans */

  #banLists() {
    return { bp1: this.#bans[1], bp2: this.#bans[2] };
  }

  #startBans(): void {
    this.#setState('banning');
    this.#sendToBoth('gameBPInto', undefined);
    this.#countDownTurn(TURN_SECONDS);
  }

  #countDownTurn(left: number): void {
    this.#sendToBoth('waitBP', left);
    this.#startTimer(SECOND, () => {
      if (left > 1) this.#countDownTurn(left - 1);
      else this.#endTurn();
    });
  }

  #toggleBan(player: PlayerNumber, kind: number): void {
    if (!matchKinds[kind - 1] || this.#bans[other(player)].includes(kind)) return;
    this.#bans[player] = toggleBan(this.#bans[player], kind, matchSetup.bpNum);
    this.#sendToBoth('playerBanPic', this.#banLists());
  }

  /** Ends a player's turn. A player who hasn't chosen anything gets a random ban. */
  #endTurn(): void {
    const player = this.#turn;
    if (this.#bans[player].length === 0) {
      const free = matchKinds.map((_, index) => index + 1).filter((kind) => !this.#bans[other(player)].includes(kind));
      this.#bans[player] = [free[Math.floor(Math.random() * free.length)]];
    }
    this.#sendToBoth('banPicEnd', { player, ...this.#banLists() });
    if (player === 1) {
      this.#turn = 2;
      this.#countDownTurn(TURN_SECONDS);
    } else this.#countDownToBattle(COUNTDOWN_SECONDS - 1);
  }

  #countDownToBattle(left: number): void {
    this.#setState('starting');
    this.#startTimer(SECOND, () => {
      if (left === 0) this.#startLoading();
      else {
        this.#sendToBoth('startBP', left);
        this.#countDownToBattle(left - 1);
      }
    });
  }

  /* The battle */

  #startLoading(): void {
    this.#setState('loading');
    const { timeLimit, monsterMax, monsterJGPer, boxConfig, monsterData } = matchSetup;
    const [player1, player2] = [this.#participants[1].entry, this.#participants[2].entry];
    const rs = Math.floor(Math.random() * SEED_COUNT);
    const rules = { rs, monsterMax, monsterJGPer, boxConfig, monsterData, ...this.#banLists() };
    this.#recording = new Recording({ ...rules, gameTimeLimit: timeLimit, player1, player2, isPlayer1: true });
    const start = { ...rules, timeLimit, at: Date.now(), ...numbered(player1, 1), ...numbered(player2, 2) };
    for (const player of PLAYERS)
      this.#send(player, 'gameStart', { ...start, match: this.#participants[player].matchId });
    this.#waitUntilBothReady();
  }

  #startBattle(): void {
    this.#setState('battle');
    clearTimeout(this.#timer);
    this.#startedAt = performance.now();
    for (const player of PLAYERS) this.#lastMessageAt[player] = this.#startedAt;
  }

  /** Sends all frames that are due. */
  sendDueFrames(now: number): void {
    if (this.#state !== 'battle') return;
    const recording = this.#recording!;
    const due = Math.floor((now - this.#startedAt) / FRAME) + 1;
    if (due > LAST_FRAME) {
      // A replay that is still running will find the loser.
      if (!this.#replay) this.cancel(DISPUTED);
      return;
    }
    const late = due - recording.length - MAX_FRAMES_AT_ONCE;
    if (late > 0) {
      // The server itself was delayed and couldn't receive anything. Don't count that time as silence of the players.
      this.#startedAt += late * FRAME;
      for (const player of PLAYERS) {
        this.#lastMessageAt[player] = Math.min(now, this.#lastMessageAt[player] + late * FRAME);
      }
    }
    for (let count = Math.min(due - recording.length, MAX_FRAMES_AT_ONCE); count > 0; count--) {
      const frame = { data: this.#inputs.build(Math.floor(Math.random() * SEED_COUNT)) };
      recording.add(frame);
      this.#sendToBoth('gameUpdate', frame);
    }
    if (this.#replay) return;
    const [one, two] = [this.#lastActivity(1, now), this.#lastActivity(2, now)];
    // If both players are silent, the network is the cause and nobody has left.
    if (now - Math.max(one, two) > SILENCE_TIMEOUT) this.cancel('双方均已掉线，本局不计胜负');
    else if (Math.abs(one - two) > SILENCE_TIMEOUT) this.leave(one < two ? 1 : 2);
  }

  /** Returns when a player last sent something. After reporting the result, a player doesn't have to send anything. */
  #lastActivity(player: PlayerNumber, now: number): number {
    return this.#reports[player] ? now : this.#lastMessageAt[player];
  }

  /* The end */

  /**
   * Handles a reported result. Compares the checksums even if the second report comes late, to log matches that were
   * out of sync.
   */
  #handleReport(player: PlayerNumber, msg: unknown): void {
    if (!isRecord(msg) || this.#reports[player]) return;
    const loser = PLAYERS.find((number) => number === msg.player);
    if (msg.isRenshu === true) {
      if (loser === player && this.#state === 'battle') this.#end({ player, isRenshu: true });
      return;
    }
    if (!loser) return;
    const first = this.#reports[other(player)];
    this.#reports[player] = { loser, sum: msg.m };
    if (first && first.sum !== msg.m) console.warn('Two devices are out of sync: their checksums differ');
    if (this.#state !== 'battle') return;
    if (first?.loser === loser) this.#end({ player: loser });
    else if (first) void this.#findLoserByReplay();
    else if (loser === player) this.#startTimer(CONFIRMATION_TIMEOUT.defeat, () => this.#end({ player }));
    else this.#startTimer(CONFIRMATION_TIMEOUT.victory, () => void this.#findLoserByReplay());
  }

  /** Replays the match to find the loser, because the reports contradict each other or there is only one. */
  async #findLoserByReplay(): Promise<void> {
    clearTimeout(this.#timer);
    const replay = judge(this.#recording!.toRecord(), this.#participants[1].rules);
    this.#replay = replay;
    const verdict = await replay;
    // If the other player has reported meanwhile, a later replay with more frames decides.
    if (this.#replay !== replay) return;
    this.#replay = undefined;
    if (this.#state !== 'battle') return;
    const [reporter, otherReporter] = PLAYERS.filter((player) => this.#reports[player]);
    if (verdict === 1 || verdict === 2) this.#end({ player: verdict });
    else if (otherReporter) this.cancel(DISPUTED);
    // The match isn't over, so its only report is false: the player who sent it loses. If the replay failed, the battle
    // continues until the other player reports, too, or has been silent for too long.
    else if (verdict === 'undecided') this.#end({ player: reporter, taopao: true, showEnd: true });
  }

  #end(end: Pushes['gameEnd']): void {
    this.#sendToBoth('gameEnd', end);
    this.#close(end.player);
  }

  /** Ends the match without a result. */
  cancel(reason: string): void {
    if (this.isOver) return;
    this.#sendToBoth('errorOut', reason);
    this.#close();
  }

  /** Tells a player that the opponent has left before the battle. */
  #abandon(player: PlayerNumber): void {
    this.#send(player, 'playerLeaveRoom', undefined);
    this.#onAbandoned(player);
  }

  /** Handles a player who has left or stopped sending. */
  leave(player: PlayerNumber): void {
    if (this.isOver) return;
    if (this.#state !== 'battle') {
      this.#abandon(other(player));
      this.#close();
      return;
    }
    // A player who has already reported the result may disconnect; the report still counts.
    if (this.#reports[player]) return;
    const opponent = other(player);
    if (this.#reports[opponent]?.loser === opponent) this.#end({ player: opponent });
    else {
      this.#left = { player, at: performance.now() };
      this.#end({ player, taopao: true, showEnd: true });
    }
  }

  /**
   * Handles a lost connection. If the other player's connection broke at the same time, the network is the cause and
   * the match has no result.
   */
  connectionLost(player: PlayerNumber): void {
    const opponentLeft = this.#left?.player === other(player) ? this.#left.at : undefined;
    this.leave(player);
    if (opponentLeft !== undefined && performance.now() - opponentLeft < SAME_FAILURE_MS) this.#onClosed();
  }

  #close(loser?: PlayerNumber): void {
    this.#state = 'over';
    this.#recording = undefined;
    clearTimeout(this.#timer);
    this.#onClosed(loser);
  }
}
