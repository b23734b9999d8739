import { isRecord } from '../src/core/shape.ts';
import { pvpXZ2 } from '../src/core/values.ts';
import type { Entry } from '../src/matches/core/entry.ts';
import type { Input, Spot } from '../src/matches/core/frame.ts';
import { TOUCHES } from '../src/matches/net/protocol.ts';

/** Largest accepted coordinate. Fields are 620 wide, but a finger can move beyond them. */
const FARTHEST = 5000;

const coordinate = (it: unknown): number => {
  const value = typeof it === 'number' || typeof it === 'string' ? pvpXZ2(Number(it)) : Number.NaN;
  return Math.abs(value) <= FARTHEST ? value : Number.NaN;
};

function spot(it: unknown): Spot | undefined {
  if (!Array.isArray(it) || it.length !== 2) return undefined;
  const [x, y] = it.map(coordinate);
  return Number.isNaN(x + y) ? undefined : [x, y];
}

const TOUCH_KINDS = Object.keys(TOUCHES) as (keyof typeof TOUCHES)[];

/**
 * Validates a player's input in the battle. Returns undefined if it is malformed or the player doesn't own that skill
 * or technology.
 */
export function readInput(action: string, msg: unknown, { bd, skill }: Entry): Input | undefined {
  if (!isRecord(msg)) return undefined;
  const touch = TOUCH_KINDS.find((kind) => TOUCHES[kind] === action);
  if (touch) {
    const at = spot(msg.loc);
    return at && [touch, at];
  }
  const { index, pos } = msg;
  if (action === 'bdLvUp')
    return bd.includes(Number(index)) && Number(index) > 0 ? ['bdLvUp', Number(index)] : undefined;
  if (action !== 'skillUse') return undefined;
  const known = index === 'add' || index === 'change' ? index : skill.find((id) => id === Number(index));
  if (!known) return undefined;
  if (!isRecord(pos)) return ['skillUse', { index: known }];
  const [x, y] = [coordinate(pos.x), coordinate(pos.y)];
  return Number.isNaN(x + y) ? undefined : ['skillUse', { index: known, pos: { x, y } }];
}
