import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { judge, type Verdict } from '../../server/judge.ts';
import { Room } from '../../server/room.ts';
import { matchSetup } from '../../src/data/matches.ts';
import { sanitizeEntry } from '../../src/matches/core/entry.ts';
import type { PlayerNumber } from '../../src/matches/core/frame.ts';

vi.mock('../../server/judge.ts');
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

const PLAYERS = [1, 2] as const;

/** Opens a room. `sent` lists the actions of all messages to player 1. `onClosed` is called with the loser. */
function openRoom() {
  const sent: string[] = [];
  const participants = PLAYERS.map((player) => ({
    entry: sanitizeEntry({}),
    rules: '',
    matchId: '',
    send: (text: string) => player === 1 && sent.push(JSON.parse(text).action),
  }));
  const onClosed = vi.fn<(loser?: PlayerNumber) => void>();
  const room = new Room(participants[0], participants[1], onClosed);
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
  return { room, sent, onClosed, sendFromBoth, seconds };
}

it('a player can only ban cannons in their own turn', () => {
  const send = vi.fn<(text: string) => void>();
  const participant = { entry: sanitizeEntry({}), rules: '', matchId: '', send };
  const room = new Room(participant, participant, () => {});
  for (const player of PLAYERS) room.receive(player, 'gameBPLoaded', '');
  for (const [player, opponent] of [PLAYERS, [2, 1]] as const) {
    room.receive(player, 'playerBanPick', player);
    room.receive(opponent, 'playerBanPick', 9);
    room.receive(player, 'playerBanPickOk', '');
  }
  expect(JSON.parse(send.mock.lastCall![0]).msg.data).toEqual({ player: 2, bp1: [1], bp2: [2] });
});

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
  const { room, onClosed, sendFromBoth, seconds } = openRoom();
  seconds(3);
  sendFromBoth('gameLoaded');
  seconds(matchSetup.timeLimit);
  for (const player of PLAYERS) room.receive(player, 'game_end', { player });
  seconds(60);
  finishReplay(2);
  await vi.waitFor(() => expect(onClosed.mock.calls).toEqual([[2]]));
});

it('a victory that is reported long after the time limit is checked by a replay', async () => {
  vi.mocked(judge).mockResolvedValue(2);
  const { room, onClosed, sendFromBoth, seconds } = openRoom();
  seconds(3);
  sendFromBoth('gameLoaded');
  seconds(matchSetup.timeLimit + 29);
  room.receive(1, 'game_end', { player: 2 });
  seconds(5);
  await vi.waitFor(() => expect(onClosed.mock.calls).toEqual([[2]]));
});

it('a player who falsely reports a victory shortly before their defeat loses', async () => {
  const finishReplay: ((verdict: Verdict) => void)[] = [];
  vi.mocked(judge).mockImplementation(() => new Promise((resolve) => finishReplay.push(resolve)));
  const { room, onClosed, sendFromBoth, seconds } = openRoom();
  seconds(3);
  sendFromBoth('gameLoaded');
  seconds(60);
  room.receive(1, 'game_end', { player: 2 });
  seconds(4);
  room.receive(2, 'game_end', { player: 1 });
  finishReplay[0]('undecided');
  finishReplay[1](1);
  await vi.waitFor(() => expect(onClosed.mock.calls).toEqual([[1]]));
});
