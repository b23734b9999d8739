import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { hashRules } from '../../scripts/hashRules.ts';
import { judge } from '../../server/judge.ts';
import { rulesHash } from '../../src/matches/net/rulesHash.ts';
import { matchRecord } from './matchRecord.ts';

let root: string;
const write = (file: string, text: string): void => {
  mkdirSync(dirname(join(root, file)), { recursive: true });
  writeFileSync(join(root, file), text);
};

const RULE = `import {
  table,
} from '../../data/table.ts';
import type { Room } from '../../windows.ts';
export const damage = (room: Room) => table.damage;
`;

const REFORMATTED_RULE = `import { table } from "../../data/table.ts"
import type { Room } from '../../windows.ts';

/** Damage of a shot. It was in './damage.ts' before. */
export const damage = (
  room: Room, // The room doesn't matter yet.
) => table.damage;
`;

beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'rules-'));
  write('src/matches/core/shots.ts', RULE);
  write('src/data/table.ts', "export { default as table } from './table.json';\n");
  write('src/data/table.json', '{ "damage": 100 }');
  write('src/windows.ts', "import './texts.ts';\nexport interface Room {}\n");
  write('src/texts.ts', '');
});
afterEach(() => rmSync(root, { recursive: true }));

it.each([
  ['another rule', 'src/matches/core/shots.ts', RULE.replace('damage;', 'damage * 2;'), false],
  ['a number in an imported table', 'src/data/table.json', '{ "damage": 101 }', false],
  ['a new file of rules', 'src/matches/core/skills.ts', '', false],
  ['comments and formatting', 'src/matches/core/shots.ts', REFORMATTED_RULE, true],
  ['the formatting of an imported table', 'src/data/table.json', '{\n  "damage": 100\n}\n', true],
  ['Windows line endings', 'src/matches/core/shots.ts', RULE.replaceAll('\n', '\r\n'), true],
  ['a window of which the rules only import a type', 'src/windows.ts', 'export interface Room { text: string }', true],
])('the hash changes only with the rules: %s', (_, file, text, same) => {
  const before = hashRules(root);
  write(file, text);
  expect(hashRules(root) === before).toBe(same);
});

it('only matches with the same rules are replayed, and a damaged one does not stop the next', async () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {});
  const record = matchRecord({}, {});
  const damaged = { ...record, packs: [{ data: null as never }] };
  const verdicts = [judge(record, 'hash of other rules'), judge(damaged, rulesHash!), judge(record, rulesHash!)];
  expect(await Promise.all(verdicts)).toEqual([undefined, undefined, 'undecided']);
  expect(error).toHaveBeenCalledOnce();
  error.mockRestore();
});
