import { random } from '../../core/chance.ts';
import { cannonsOf, type MatchSetup, matchKinds, matchSetup } from '../../data/matches.ts';
import { TECH } from '../../data/matchSkills.ts';
import { after, type Cancel } from '../../engine/clock.ts';
import { choose, START, TURN } from '../core/bans.ts';
import { Computer } from '../core/computer.ts';
import type { Entry, MatchRecord } from '../core/entry.ts';
import { FrameBuilder, type Input, type PlayerNumber, SEED_PLACES } from '../core/frame.ts';
import type { Match } from '../core/match.ts';
import { type Challenger, hardnessOf, makeRival } from '../core/rival.ts';
import type { Bans, MatchListener, Referee, Who } from './referee.ts';

/** Bans identify cannons by their place in `matchKinds`, counted from 1. */
const placeOf = (id: number): number => matchKinds.indexOf(id) + 1;
const ALL_KINDS = matchKinds.map(placeOf);
/** Cannons that the computer bans if it uses 炸裂. */
const BEST_WITH_BLAST = cannonsOf('fire', 'splash', 'lightning', 'bounce').map(placeOf);

const anyOf = (kinds: readonly number[], except: readonly number[]): number => {
  const left = kinds.filter((kind) => !except.includes(kind));
  return left[Math.floor(random() * left.length)];
};

/** A match against the computer. It runs on this device and pauses while the game is in the background. */
export class Practice implements Referee {
  readonly me: PlayerNumber = 1;
  readonly players: readonly [Who, Who];
  listener!: MatchListener;
  readonly #record: MatchRecord;
  readonly #inputs = new FrameBuilder();
  #computer: Computer | undefined;
  readonly #bpNum: number;
  #bans: Bans = { turn: 1, bans: [[], []] };
  #left = TURN;
  #clock: Cancel | undefined;

  /** `rules`: overrides from the server. */
  constructor(challenger: Challenger, rules: Partial<MatchSetup> = {}) {
    const mine = challenger.entry;
    const rival: Entry = makeRival(challenger, random);
    this.players = [mine, rival];
    const { timeLimit, monsterMax, monsterJGPer, monsterData, bpNum } = { ...matchSetup, ...rules };
    this.#bpNum = bpNum;
    this.#record = {
      isDanji: 1,
      hard: hardnessOf(mine.lv),
      rs: Math.floor(random() * SEED_PLACES),
      gameTimeLimit: timeLimit || matchSetup.timeLimit,
      monsterMax,
      monsterJGPer,
      bp1: [],
      bp2: [],
      boxConfig: { ...matchSetup.boxConfig, ...rules.boxConfig },
      monsterData,
      player1: mine,
      player2: rival,
      isPlayer1: true,
      packs: [],
    };
  }

  /* Before the battle */

  join(): void {
    this.#turnTo({ ...this.#bans, turn: this.#bpNum > 0 ? 1 : 3 });
  }

  #turnTo(bans: Bans): void {
    this.#bans = bans;
    this.#left = bans.turn === 3 ? START : TURN;
    this.listener.bans(bans);
    this.#count();
  }

  #count(): void {
    this.#clock?.();
    const { turn } = this.#bans;
    if (turn < 3) this.listener.count(this.#left, 'turn');
    else if (this.#left < START) this.listener.count(this.#left, 'start');
    this.#clock = after(1, () => {
      this.#left--;
      if (turn === 2 && this.#left < TURN - 1 && (this.#left <= 1 || random() < 0.7)) this.#banForComputer();
      else if (this.#left > 0) this.#count();
      else if (turn === 1) this.#endMyTurn();
      else this.#begin();
    });
  }

  ban(kind: number): void {
    const { turn, bans } = this.#bans;
    if (turn !== 1) return;
    this.#bans = { turn, bans: [choose(bans[0], kind, this.#bpNum), []] };
    this.listener.bans(this.#bans);
  }

  confirmBan(): void {
    if (this.#bans.turn === 1) this.#endMyTurn();
  }

  #endMyTurn(): void {
    const [mine] = this.#bans.bans;
    this.#turnTo({ turn: 2, bans: [mine.length > 0 ? mine : [anyOf(ALL_KINDS, [])], []] });
  }

  #banForComputer(): void {
    const [mine] = this.#bans.bans;
    const kinds = this.#record.player2.bd.includes(TECH.blast) ? BEST_WITH_BLAST : ALL_KINDS;
    const theirs: number[] = [];
    while (theirs.length < this.#bpNum) {
      const banned = [...mine, ...theirs];
      theirs.push(anyOf(kinds, banned) ?? anyOf(ALL_KINDS, banned));
    }
    this.#turnTo({ turn: 3, bans: [mine, theirs] });
  }

  #begin(): void {
    const [one, two] = this.#bans.bans;
    this.listener.begins({ ...this.#record, bp1: [...one], bp2: [...two] });
  }

  /* The battle */

  ready(match: Match): void {
    this.#computer = new Computer(match.sides[1], random, (input) => this.#inputs.put(2, input));
  }

  play(input: Input): void {
    this.#inputs.put(1, input);
  }

  tick(): void {
    this.listener.frame(this.#inputs.build(Math.floor(random() * SEED_PLACES)));
    this.#computer?.step();
  }

  reportLoss(loser: PlayerNumber, surrendered: boolean): void {
    this.listener.ends({ loser, surrendered });
  }

  leave(): void {
    this.#clock?.();
  }
}
