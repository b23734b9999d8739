import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { judge, type Verdict } from '../../server/judge.ts';
import { Room } from '../../server/room.ts';
import { matchSetup } from '../../src/data/matches.ts';
import { sanitizeEntry } from '../../src/matches/core/entry.ts';

vi.mock('../../server/judge.ts');
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const PLAYERS = [1, 2] as const;

/** Opens a room. `sent` lists the actions of all messages to player 1. */
function openRoom() {
  const sent: string[] = [];
  const participants = PLAYERS.map((player) => ({
    entry: sanitizeEntry({}),
    rules: '',
    matchId: '',
    send: (text: string) => player === 1 && sent.push(JSON.parse(text).action),
  }));
  const room = new Room(participants[0], participants[1], () => {});
  const sendFromBoth = (action: string) => {
    for (const player of PLAYERS) room.receive(player, action, '');
  };
  /** Lets time pass while both players stay connected. */
  const seconds = (count: number) => {
    for (let i = 0; i < 4 * count; i++) {
      vi.advanceTimersByTime(250);
      sendFromBoth('game_report');
      room.sendDueFrames(performance.now());
    }
  };
  sendFromBoth('gameBPLoaded');
  sendFromBoth('playerBanPickOk');
  return { room, sent, sendFromBoth, seconds };
}

it('the battle starts after the countdown, even if both players report too early that they have loaded', () => {
  const { sent, sendFromBoth, seconds } = openRoom();
  sendFromBoth('gameLoaded');
  seconds(3);
  expect(sent).toContain('gameStart');
  expect(sent).not.toContain('gameUpdate');
  sendFromBoth('gameLoaded');
  seconds(1);
  expect(sent).toContain('gameUpdate');
});

it('a disputed match is decided by its replay, even if the time limit passes meanwhile', async () => {
  let finishReplay!: (verdict: Verdict) => void;
  vi.mocked(judge).mockReturnValue(new Promise((resolve) => (finishReplay = resolve)));
  const { room, sent, sendFromBoth, seconds } = openRoom();
  seconds(3);
  sendFromBoth('gameLoaded');
  seconds(matchSetup.timeLimit);
  for (const player of PLAYERS) room.receive(player, 'game_end', { player });
  seconds(60);
  finishReplay(2);
  await vi.waitFor(() => expect(room.isOver).toBe(true));
  expect(sent.at(-1)).toBe('gameEnd');
});

it('a victory that is reported long after the time limit is checked by a replay', async () => {
  vi.mocked(judge).mockResolvedValue(2);
  const { room, sent, sendFromBoth, seconds } = openRoom();
  seconds(3);
  sendFromBoth('gameLoaded');
  seconds(matchSetup.timeLimit + 29);
  room.receive(1, 'game_end', { player: 2 });
  seconds(5);
  await vi.waitFor(() => expect(room.isOver).toBe(true));
  expect(sent.at(-1)).toBe('gameEnd');
});

it('a false report shortly before the end of a match does not cancel it', async () => {
  const finishReplay: ((verdict: Verdict) => void)[] = [];
  vi.mocked(judge).mockImplementation(() => new Promise((resolve) => finishReplay.push(resolve)));
  const { room, sent, sendFromBoth, seconds } = openRoom();
  seconds(3);
  sendFromBoth('gameLoaded');
  seconds(60);
  room.receive(1, 'game_end', { player: 2 });
  seconds(4);
  room.receive(2, 'game_end', { player: 1 });
  finishReplay[0]('undecided');
  finishReplay[1](1);
  await vi.waitFor(() => expect(room.isOver).toBe(true));
  expect(sent.at(-1)).toBe('gameEnd');
});
