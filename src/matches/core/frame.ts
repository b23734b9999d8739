/**
 * A match is nothing but its frames: one for each step, with what both players did in it. Whoever applies the same frames
 * has the same match.
 */

export type PlayerNumber = 1 | 2;
/** On that player's own field, to two decimals. */
export type Spot = readonly [x: number, y: number];
export interface Point {
  x: number;
  y: number;
}
type ByPlayer<T> = { [player in PlayerNumber]?: T };

/** A skill by its number, a cannon bought, or one changed into another kind. */
export interface Move {
  index: number | 'add' | 'change';
  /** For linked technologies their two numbers. */
  pos?: Point;
}

/** What a player did, in the order in which a frame applies it. */
export interface Inputs {
  touchS: Spot;
  touchM: Spot;
  touchE: Spot;
  bdLvUp: number;
  skillUse: Move;
}
export type InputKind = keyof Inputs;
export const INPUT_KINDS: readonly InputKind[] = ['touchS', 'touchM', 'touchE', 'bdLvUp', 'skillUse'];
export type Input = { [Kind in InputKind]: readonly [kind: Kind, value: Inputs[Kind]] }[InputKind];

/** The place in the list of seeds, alone where nobody did anything. */
export type MatchFrame = number | ({ s: number } & { [Kind in InputKind]?: ByPlayer<Inputs[Kind]> });

export const SEED_PLACES = 51;

/** Gathers what the players do and hands it out frame by frame. Nothing is lost: what doesn't fit waits for the next one. */
export class FrameBuilder {
  readonly #waiting: { [player in PlayerNumber]: Input[] } = { 1: [], 2: [] };

  put(player: PlayerNumber, input: Input): void {
    const list = this.#waiting[player];
    const last = list.at(-1);
    // Of a finger's way only the last place matters.
    if (input[0] === 'touchM' && last?.[0] === 'touchM') list.pop();
    list.push(input);
  }

  build(seed: number): MatchFrame {
    let frame: Exclude<MatchFrame, number> | undefined;
    for (const player of [1, 2] as const) {
      const list = this.#waiting[player];
      for (let after = -1; list.length > 0; ) {
        const [kind, value] = list[0];
        const order = INPUT_KINDS.indexOf(kind);
        if (order <= after) break;
        after = order;
        list.shift();
        frame ??= { s: seed };
        frame[kind] ??= {};
        (frame[kind] as ByPlayer<unknown>)[player] = value;
      }
    }
    return frame ?? seed;
  }
}
