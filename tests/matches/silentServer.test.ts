import { expect, it, vi } from 'vitest';
import { OpponentSearch } from '../../src/matches/play/opponentSearch.ts';
import { startGame } from '../startGame.ts';

const { sockets } = vi.hoisted(() => {
  const sockets: { onmessage?: (message: { data: string }) => void }[] = [];
  vi.stubGlobal(
    'WebSocket',
    class {
      readyState = 1;
      onmessage?: (message: { data: string }) => void;
      constructor() {
        sockets.push(this);
      }
      send() {}
      close() {}
    },
  );
  return { sockets };
});

it('the computer becomes the opponent if the server stops responding', () => {
  const game = startGame({ settings: { pvpServer: 'x', testPvp: true } });
  const met: string[] = [];
  new OpponentSearch({ found() {}, matchReady: ({ players }) => met.push(players[1].name), failed() {} });
  sockets[0].onmessage!({ data: '{"action":"userInfo","msg":{"state":2,"data":{"canEnter":true}}}' });
  game.seconds(60);
  expect(met).toHaveLength(1);
});
