import { matchSkills, SKILL } from '../../data/matchSkills.ts';
import type { Point } from '../../engine/node.ts';
import type { Cell } from '../core/cell.ts';
import { CELL, SCALE } from '../core/constants.ts';
import type { SkillUse } from '../core/frame.ts';
import type { Refusal } from './refusal.ts';

/** Something that the player drags off a button onto one of the fields. */
export interface Draggable {
  readonly index: SkillUse['index'];
  readonly target: 'own' | 'other';
  readonly picture: string;
  /** Diameter of its circle in field units. */
  readonly range?: number;
  /**
   * For draggables that need a cell: returns why this cell can't take it. Without this function, any position will do.
   */
  refusalAt?(cell: Cell | undefined): Refusal | undefined;
  /** Whether it goes to the centre of the cell, wherever in the cell the player drops it. */
  readonly isCentred?: true;
}

/** Also used when a cannon for sale is tapped instead of dragged. */
export const WRONG_PLACE: Refusal = ['需要拖到合适的位置', 0.5];

const HALF_FIELD = 3 * CELL * SCALE;
/** Minimum overlap of a circle with the field, in screen units. */
const MIN_OVERLAP = 50;

/** Draggables that need a cell. All others are skills with a circle. */
const CELL_DRAGGABLES: readonly Draggable[] = [
  {
    index: 'add',
    target: 'own',
    picture: 'match/add',
    refusalAt: (cell) => (cell?.free ? undefined : WRONG_PLACE),
  },
  {
    index: 'change',
    target: 'own',
    picture: 'match/change',
    refusalAt(cell) {
      if (!cell?.cannon) return WRONG_PLACE;
      return cell.cannon.turtles > 0 ? ['无法对合成过的玄武进行改炮', 1.5] : undefined;
    },
  },
  {
    index: SKILL.trap,
    target: 'own',
    picture: 'match/trap',
    refusalAt: (cell) => (cell?.ground === 'road' ? undefined : WRONG_PLACE),
    isCentred: true,
  },
  {
    index: SKILL.tamper,
    target: 'other',
    picture: `match/skill/${SKILL.tamper}`,
    refusalAt(cell) {
      if (!cell?.cannon) return ['需要拖到对方炮台上', 0.5];
      if (cell.cannon.dragged) return ['对方正在移动该炮'];
      return cell.cannon.turtles > 0 ? ['无法对合成过的玄武进行篡改', 1.5] : undefined;
    },
  },
];

/** Returns what the player drags to use this skill or buy a cannon. Returns undefined for skills that are tapped. */
export function draggableOf(index: SkillUse['index']): Draggable | undefined {
  const placed = CELL_DRAGGABLES.find((draggable) => draggable.index === index);
  if (placed || typeof index === 'string') return placed;
  const { range, target } = matchSkills[index];
  return range ? { index, target, picture: `match/skill/${index}`, range: range * SCALE } : undefined;
}

/** Returns whether a circle with the diameter `range` overlaps the field. `scale` is the display scale of the field. */
export const overlaps = ({ x, y }: Point, range: number, scale: number): boolean =>
  Math.max(Math.abs(x), Math.abs(y)) < range / 2 + HALF_FIELD - MIN_OVERLAP / scale;

/** Returns the message for a skill that was dropped outside of its field. */
export const wrongFieldRefusal = ({ target }: Draggable): Refusal => [
  `请拖动到${target === 'own' ? '己方' : '对方'}战场释放`,
];
