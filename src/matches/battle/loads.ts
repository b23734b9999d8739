import { matchSkills, SKILL } from '../../data/matchSkills.ts';
import type { Point } from '../../engine/node.ts';
import type { Cell } from '../core/cell.ts';
import { CELL, SCALE } from '../core/constants.ts';
import type { Move } from '../core/frame.ts';
import type { Refusal } from './refusal.ts';

/** What is dragged off a button, and where it may go. */
export interface Load {
  readonly index: Move['index'];
  readonly onto: 'own' | 'other';
  readonly picture: string;
  /** Across, on the field: it works all around. */
  readonly range?: number;
  /** Goes to one cell: why it can't go to this one. Without it, it goes anywhere on the field. */
  refuses?(cell: Cell | undefined): Refusal | undefined;
  /** Lies in the middle of its cell, wherever it was let go. */
  readonly centred?: true;
}

/** Also for a cannon for sale that was only tapped. */
export const WRONG_PLACE: Refusal = ['需要拖到合适的位置', 0.5];

const HALF = 3 * CELL * SCALE;
/** A circle must reach so far into the field. */
const OVERLAP = 50;

const PLACED: readonly Load[] = [
  {
    index: 'add',
    onto: 'own',
    picture: 'match/add',
    refuses: (cell) => (cell?.free ? undefined : WRONG_PLACE),
  },
  {
    index: 'change',
    onto: 'own',
    picture: 'match/change',
    refuses(cell) {
      if (!cell?.cannon) return WRONG_PLACE;
      return cell.cannon.turtles > 0 ? ['无法对合成过的玄武进行改炮', 1.5] : undefined;
    },
  },
  {
    index: SKILL.trap,
    onto: 'own',
    picture: 'match/trap',
    refuses: (cell) => (cell?.ground === 'road' ? undefined : WRONG_PLACE),
    centred: true,
  },
  {
    index: SKILL.tamper,
    onto: 'other',
    picture: `match/skill/${SKILL.tamper}`,
    refuses(cell) {
      if (!cell?.cannon) return ['需要拖到对方炮台上', 0.5];
      if (cell.cannon.carried) return ['对方正在移动该炮'];
      return cell.cannon.turtles > 0 ? ['无法对合成过的玄武进行篡改', 1.5] : undefined;
    },
  },
];

/** Skills without one work at a tap. */
export function loadOf(index: Move['index']): Load | undefined {
  const placed = PLACED.find((load) => load.index === index);
  if (placed || typeof index === 'string') return placed;
  const { range, target } = matchSkills[index];
  return range ? { index, onto: target, picture: `match/skill/${index}`, range: range * SCALE } : undefined;
}

/** Whether a circle around a point lies on the field, which is drawn at that scale. */
export const overlaps = ({ x, y }: Point, range: number, scale: number): boolean =>
  Math.max(Math.abs(x), Math.abs(y)) < range / 2 + HALF - OVERLAP / scale;

/** For a skill that was let go anywhere else. */
export const elsewhere = ({ onto }: Load): Refusal => [`请拖动到${onto === 'own' ? '己方' : '对方'}战场释放`];
