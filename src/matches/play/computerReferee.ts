import { random } from '../../core/chance.ts';
import { cannonsOf, type MatchSetup, matchKinds, matchSetup } from '../../data/matches.ts';
import { TECH } from '../../data/matchSkills.ts';
import { after, type Cancel } from '../../engine/clock.ts';
import { COUNTDOWN_SECONDS, TURN_SECONDS, toggleBan } from '../core/bans.ts';
import { Computer } from '../core/computer.ts';
import { difficultyOf, makeComputerEntry, type PlayerProfile } from '../core/computerEntry.ts';
import type { Entry, MatchRecord } from '../core/entry.ts';
import { FrameBuilder, type Input, type PlayerNumber, SEED_COUNT } from '../core/frame.ts';
import type { Match } from '../core/match.ts';
import type { Bans, MatchListener, PlayerSummary, Referee } from './referee.ts';

/** Returns the number that identifies a cannon in bans: its place in `matchKinds`, counted from 1. */
const banNumberOf = (id: number): number => matchKinds.indexOf(id) + 1;
const ALL_KINDS = matchKinds.map(banNumberOf);
/** Cannons that the computer bans if it uses 炸裂: they hit several targets, so they never trigger it. */
const USELESS_WITH_BLAST = cannonsOf('fire', 'splash', 'lightning', 'bounce').map(banNumberOf);

/** Returns one of the kinds at random, or undefined if all of them are excluded. */
const randomExcept = (kinds: readonly number[], except: readonly number[]): number | undefined => {
  const left = kinds.filter((kind) => !except.includes(kind));
  return left[Math.floor(random() * left.length)];
};

/** Runs a match against the computer on this device. It pauses while the game is in the background. */
export class ComputerReferee implements Referee {
  readonly me: PlayerNumber = 1;
  readonly players: readonly [PlayerSummary, PlayerSummary];
  listener!: MatchListener;
  readonly #record: MatchRecord;
  readonly #inputs = new FrameBuilder();
  #computer: Computer | undefined;
  readonly #bpNum: number;
  #bans: Bans = { turn: 1, bans: [[], []] };
  #secondsLeft = TURN_SECONDS;
  #stopCountdown: Cancel | undefined;

  /** `rules`: overrides from the server. */
  constructor(profile: PlayerProfile, rules: Partial<MatchSetup> = {}) {
    const player = profile.entry;
    const computer: Entry = makeComputerEntry(profile, random);
    this.players = [player, computer];
    const { timeLimit, monsterMax, monsterJGPer, monsterData, bpNum } = { ...matchSetup, ...rules };
    this.#bpNum = bpNum;
    this.#record = {
      isDanji: 1,
      hard: difficultyOf(player.lv),
      rs: Math.floor(random() * SEED_COUNT),
      gameTimeLimit: timeLimit || matchSetup.timeLimit,
      monsterMax,
      monsterJGPer,
      bp1: [],
      bp2: [],
      boxConfig: { ...matchSetup.boxConfig, ...rules.boxConfig },
      monsterData,
      player1: player,
      player2: computer,
      isPlayer1: true,
      packs: [],
    };
  }

  /* Before the battle */

  banScreenReady(): void {
    this.#startTurn({ ...this.#bans, turn: this.#bpNum > 0 ? 1 : 3 });
  }

  #startTurn(bans: Bans): void {
    this.#bans = bans;
    this.#secondsLeft = bans.turn === 3 ? COUNTDOWN_SECONDS : TURN_SECONDS;
    this.listener.bansChanged(bans);
    this.#countDown();
  }

  #countDown(): void {
    this.#stopCountdown?.();
    const { turn } = this.#bans;
    if (turn < 3) this.listener.countdown(this.#secondsLeft, 'turn');
    else if (this.#secondsLeft < COUNTDOWN_SECONDS) this.listener.countdown(this.#secondsLeft, 'start');
    this.#stopCountdown = after(1, () => {
      this.#secondsLeft--;
      const computerCanBan = turn === 2 && this.#secondsLeft < TURN_SECONDS - 1;
      if (computerCanBan && (this.#secondsLeft <= 1 || random() < 0.7)) this.#banForComputer();
      else if (this.#secondsLeft > 0) this.#countDown();
      else if (turn === 1) this.#endPlayerTurn();
      else this.#startBattle();
    });
  }

  toggleBan(kind: number): void {
    const { turn, bans } = this.#bans;
    if (turn !== 1) return;
    this.#bans = { turn, bans: [toggleBan(bans[0], kind, this.#bpNum), []] };
    this.listener.bansChanged(this.#bans);
  }

  confirmBans(): void {
    if (this.#bans.turn === 1) this.#endPlayerTurn();
  }

  #endPlayerTurn(): void {
    const [playerBans] = this.#bans.bans;
    this.#startTurn({ turn: 2, bans: [playerBans.length > 0 ? playerBans : [randomExcept(ALL_KINDS, [])!], []] });
  }

  #banForComputer(): void {
    const [playerBans] = this.#bans.bans;
    const kinds = this.#record.player2.bd.includes(TECH.blast) ? USELESS_WITH_BLAST : ALL_KINDS;
    const computerBans: number[] = [];
    while (computerBans.length < this.#bpNum) {
      const banned = [...playerBans, ...computerBans];
      computerBans.push(randomExcept(kinds, banned) ?? randomExcept(ALL_KINDS, banned)!);
    }
    this.#startTurn({ turn: 3, bans: [playerBans, computerBans] });
  }

  #startBattle(): void {
    const [one, two] = this.#bans.bans;
    this.listener.battleStarts({ ...this.#record, bp1: [...one], bp2: [...two] });
  }

  /* The battle */

  battleReady(match: Match): void {
    this.#computer = new Computer(match.sides[1], random, (input) => this.#inputs.add(2, input));
  }

  send(input: Input): void {
    this.#inputs.add(1, input);
  }

  tick(): void {
    this.listener.frameArrived(this.#inputs.build(Math.floor(random() * SEED_COUNT)));
    this.#computer?.step();
  }

  reportLoss(loser: PlayerNumber, surrendered: boolean): void {
    this.listener.ended({ loser, surrendered });
  }

  leave(): void {
    this.#stopCountdown?.();
  }
}
