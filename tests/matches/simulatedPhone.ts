import { WebSocket } from 'ws';
import { hashRules } from '../../scripts/hashRules.ts';
import { createRandom } from '../../src/battle/core/random.ts';
import { Computer } from '../../src/matches/core/computer.ts';
import { digest } from '../../src/matches/core/digest.ts';
import { type Entry, sanitizeEntry } from '../../src/matches/core/entry.ts';
import { noEvents } from '../../src/matches/core/events.ts';
import { OnlineReferee } from '../../src/matches/net/onlineReferee.ts';
import { type OpenSocket, ServerConnection, type Socket } from '../../src/matches/net/serverConnection.ts';
import { LiveMatch } from '../../src/matches/play/liveMatch.ts';
import type { MatchEnd } from '../../src/matches/play/referee.ts';

export const rules = hashRules();

export const open: OpenSocket = (address) => new WebSocket(address) as unknown as Socket;

export interface PhoneResult {
  /** Checksum of the match after each frame. */
  sums: number[];
  end: MatchEnd | string;
  won: boolean;
}

export interface PhoneOptions {
  port: number;
  id: number;
  entry?: Partial<Entry>;
  /** Frames during which the game is in the background. */
  hidden?: readonly [from: number, to: number];
  /**
   * When the connection breaks. With `end`, the winner disconnects while the loser's game is in the background and
   * reports nothing.
   */
  breaks?: 'coming' | 'banning' | 'loading' | 'battle' | 'end';
}

/**
 * Simulates a device without a screen. It looks for a match and plays it to the end with the moves of the computer
 * opponent.
 */
export function phone({ port, id, entry, hidden = [0, 0], breaks }: PhoneOptions): Promise<PhoneResult> {
  return new Promise((done) => {
    const random = createRandom(id);
    const sums: number[] = [];
    let live: LiveMatch | undefined;
    let computer: Computer | undefined;
    let online: OnlineReferee | undefined;
    let reported = false;
    const line = new ServerConnection(
      open,
      `ws://localhost:${port}`,
      id,
      () => line.send('login', { id, name: `p${id}`, rules }),
      () => finish('lost'),
    );
    const ticks = setInterval(() => {
      if (!live || !online) return;
      const { match } = live;
      const behind = live.waiting + match.time;
      if (behind >= hidden[0] && behind < hidden[1]) return;
      const before = match.time;
      live.tick();
      for (let i = before; i < match.time; i++) computer?.step();
      online.tick();
      if (match.loser && !reported) {
        reported = true;
        const beaten = match.loser === online.me;
        if (breaks !== 'end' || !beaten) online.reportLoss(match.loser, false);
        if (breaks === 'end' && !beaten) finish('gone');
      }
    }, 1);
    function finish(end: MatchEnd | string): void {
      clearInterval(ticks);
      line.close();
      done({ sums, end, won: typeof end === 'object' && end.loser !== online?.me });
    }
    line.handlers.userInfo = () => {
      const { name: _, ...mine } = sanitizeEntry({
        skill: [4, 12, 5],
        bd: [4, 5, 8, 13, 1, 2],
        zs: [2, 0, 1, 1],
        ...entry,
      });
      line.send('player_ready', { ...mine, id, openId: null, expLv: 1, dw: 0 });
    };
    line.handlers.gameBanPick = (data) => {
      const it = new OnlineReferee(line, data);
      online = it;
      it.listener = {
        bansChanged({ turn }) {
          if (breaks === 'banning') finish('gone');
          if (turn === it.me) it.toggleBan(1 + Math.floor(12 * random()));
        },
        countdown() {},
        battleStarts(record) {
          live = new LiveMatch(record, noEvents);
          const { match } = live;
          const apply = match.apply.bind(match);
          match.apply = (frame) => {
            apply(frame);
            sums.push(digest(match));
          };
          // Without any moves, the match ends soon.
          if (breaks !== 'end') computer = new Computer(match.sides[it.me - 1], random, (input) => it.send(input));
          if (breaks === 'loading') finish('gone');
          else it.battleReady(match);
        },
        frameArrived(frame) {
          live?.receive(frame);
          if (breaks === 'battle') finish('gone');
        },
        ended(end) {
          live?.tick();
          finish(end);
        },
        cancelled: finish,
      };
      if (breaks === 'coming') finish('gone');
      else it.banScreenReady();
    };
  });
}
