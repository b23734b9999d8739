import { expect, test } from 'vitest';
import { addressOf } from '../../src/matches/net/line.ts';

test.each([
  ['play.example', 'wss://play.example:3002'],
  ['play.example:443', 'wss://play.example:443'],
  ['play.example/matches', 'wss://play.example/matches'],
  ['wss://play.example/matches', 'wss://play.example/matches'],
  ['ws://localhost:3002', 'ws://localhost:3002'],
])('a build that names %s calls the server at %s', (server, address) => {
  expect(addressOf(server)).toBe(address);
});
