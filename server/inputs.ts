import { isRecord } from '../src/core/shape.ts';
import { pvpXZ2 } from '../src/core/values.ts';
import type { Entry } from '../src/matches/core/entry.ts';
import type { Input, Spot } from '../src/matches/core/frame.ts';
import { TOUCH_ACTIONS } from '../src/matches/net/protocol.ts';

/** Largest accepted coordinate. Fields are 620 wide, but a finger can move beyond them. */
const MAX_COORDINATE = 5000;

/** Returns a coordinate with two decimals, or NaN if it is invalid. */
function readCoordinate(value: unknown): number {
  if (typeof value !== 'number' && typeof value !== 'string') return Number.NaN;
  const coordinate = pvpXZ2(Number(value));
  return Math.abs(coordinate) <= MAX_COORDINATE ? coordinate : Number.NaN;
}

function readPosition(x: unknown, y: unknown): Spot | undefined {
  const position = [readCoordinate(x), readCoordinate(y)] as const;
  return position.some(Number.isNaN) ? undefined : position;
}

const TOUCH_KINDS = Object.keys(TOUCH_ACTIONS) as (keyof typeof TOUCH_ACTIONS)[];

/**
 * Validates a player's input in the battle. Returns undefined if it is malformed or the player doesn't own that skill
 * or technology.
 */
export function readInput(action: string, msg: unknown, { bd, skill }: Entry): Input | undefined {
  if (!isRecord(msg)) return undefined;
  const touch = TOUCH_KINDS.find((kind) => TOUCH_ACTIONS[kind] === action);
  if (touch) {
    const { loc } = msg;
    const position = Array.isArray(loc) && loc.length === 2 ? readPosition(loc[0], loc[1]) : undefined;
    return position && [touch, position];
  }
  const { index, pos } = msg;
  if (action === 'bdLvUp') {
    const tech = Number(index);
    return tech > 0 && bd.includes(tech) ? ['bdLvUp', tech] : undefined;
  }
  if (action !== 'skillUse') return undefined;
  const use = index === 'add' || index === 'change' ? index : skill.find((id) => id === Number(index));
  if (!use) return undefined;
  if (!isRecord(pos)) return ['skillUse', { index: use }];
  const position = readPosition(pos.x, pos.y);
  return position && ['skillUse', { index: use, pos: { x: position[0], y: position[1] } }];
}
