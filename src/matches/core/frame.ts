/**
 * Matches run in lockstep: each step applies one frame with the inputs of both players. The same frames always produce
 * the same match.
 */

export type PlayerNumber = 1 | 2;
/** Position on the player's own field, with two decimals. */
export type Spot = readonly [x: number, y: number];
export interface Point {
  x: number;
  y: number;
}
type ByPlayer<T> = { [player in PlayerNumber]?: T };

/** Use of a skill (by its number), purchase of a cannon (`add`) or replacement of a cannon (`change`). */
export interface SkillUse {
  index: number | 'add' | 'change';
  /** Position on the field. For 合纵: the numbers of the two technologies that it links. */
  pos?: Point;
}

/**
 * Player inputs: start, move and end of a touch, upgrade of a technology, skill or purchase. A frame applies them in
 * this order.
 */
export interface Inputs {
  touchS: Spot;
  touchM: Spot;
  touchE: Spot;
  bdLvUp: number;
  skillUse: SkillUse;
}
export type InputKind = keyof Inputs;
export const INPUT_KINDS: readonly InputKind[] = ['touchS', 'touchM', 'touchE', 'bdLvUp', 'skillUse'];
export type Input = { [Kind in InputKind]: readonly [kind: Kind, value: Inputs[Kind]] }[InputKind];

/** Random seed index `s` with the inputs by kind and player. Just the index if neither player did anything. */
export type MatchFrame = number | ({ s: number } & { [Kind in InputKind]?: ByPlayer<Inputs[Kind]> });

/** Number of random seeds to choose from. */
export const SEED_COUNT = 51;

/**
 * Collects inputs and packs them into frames. A frame holds at most one input of each kind per player, in their fixed
 * order; the others wait for the next frame.
 */
export class FrameBuilder {
  readonly #waiting: { [player in PlayerNumber]: Input[] } = { 1: [], 2: [] };

  add(player: PlayerNumber, input: Input): void {
    const list = this.#waiting[player];
    const last = list.at(-1);
    // Only the latest position of a moving finger matters.
    if (input[0] === 'touchM' && last?.[0] === 'touchM') list.pop();
    list.push(input);
  }

  build(seed: number): MatchFrame {
    let frame: Exclude<MatchFrame, number> | undefined;
    for (const player of [1, 2] as const) {
      const list = this.#waiting[player];
      for (let lastOrder = -1; list.length > 0; ) {
        const [kind, value] = list[0];
        const order = INPUT_KINDS.indexOf(kind);
        if (order <= lastOrder) break;
        lastOrder = order;
        list.shift();
        frame ??= { s: seed };
        frame[kind] ??= {};
        (frame[kind] as ByPlayer<unknown>)[player] = value;
      }
    }
    return frame ?? seed;
  }
}
