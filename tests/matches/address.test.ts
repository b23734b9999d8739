import { expect, test } from 'vitest';
import { addressOf } from '../../src/matches/net/serverConnection.ts';

test.each([
  ['play.example', 'wss://play.example:3002'],
  ['play.example:443', 'wss://play.example:443'],
  ['play.example/matches', 'wss://play.example/matches'],
  ['wss://play.example/matches', 'wss://play.example/matches'],
  ['ws://localhost:3002', 'ws://localhost:3002'],
])('the server setting %s connects to %s', (server, address) => {
  expect(addressOf(server)).toBe(address);
});
