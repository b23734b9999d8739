import type { MatchServer } from '../../server/server.ts';
import { createRandom } from '../../src/battle/core/random.ts';
import { every, TICKS_PER_SECOND } from '../../src/engine/clock.ts';
import { Computer } from '../../src/matches/core/computer.ts';
import { digest } from '../../src/matches/core/digest.ts';
import { type Entry, sanitizeEntry } from '../../src/matches/core/entry.ts';
import { noEvents } from '../../src/matches/core/events.ts';
import { OnlineReferee } from '../../src/matches/net/onlineReferee.ts';
import { rulesHash } from '../../src/matches/net/rulesHash.ts';
import { ServerConnection } from '../../src/matches/net/serverConnection.ts';
import { LiveMatch } from '../../src/matches/play/liveMatch.ts';
import type { MatchEnd } from '../../src/matches/play/referee.ts';
import { openerFor } from './testServer.ts';

export interface PhoneResult {
  /** Checksum of the match after each frame. */
  sums: number[];
  end: MatchEnd | string;
  won: boolean;
}

export interface PhoneOptions {
  server: MatchServer;
  id: number;
  entry?: Partial<Entry>;
  /** Frames during which the game is in the background. */
  hidden?: readonly [from: number, to: number];
  /**
   * When the connection breaks. With `end`, the winner disconnects while the loser's game is in the background and
   * reports nothing.
   */
  breaks?: 'entering' | 'banning' | 'loading' | 'battle' | 'end';
}

/**
 * Simulates a device without a screen. It looks for a match and plays it to the end with the moves of the computer
 * opponent.
 */
export function phone({ server, id, entry, hidden = [0, 0], breaks }: PhoneOptions): Promise<PhoneResult> {
  return new Promise((done) => {
    const random = createRandom(id);
    const sums: number[] = [];
    let live: LiveMatch | undefined;
    let computer: Computer | undefined;
    let referee: OnlineReferee | undefined;
    let reported = false;
    const connection = new ServerConnection(
      openerFor(server),
      'server',
      id,
      () => connection.send('login', { id, name: `p${id}`, rules: rulesHash }),
      () => finish('lost'),
    );
    const stopTicks = every(1 / TICKS_PER_SECOND, () => {
      if (!live || !referee) return;
      const { match } = live;
      const latestFrame = live.waiting + match.time;
      if (latestFrame >= hidden[0] && latestFrame < hidden[1]) return;
      const before = match.time;
      live.tick();
      for (let i = before; i < match.time; i++) computer?.step();
      referee.tick();
      if (!match.loser || reported) return;
      reported = true;
      const hasLost = match.loser === referee.me;
      if (breaks !== 'end' || !hasLost) referee.reportLoss(match.loser, false);
      if (breaks === 'end' && !hasLost) finish('gone');
    });
    function finish(end: MatchEnd | string): void {
      stopTicks();
      connection.close();
      done({ sums, end, won: typeof end === 'object' && end.loser !== referee?.me });
    }
    connection.handlers.userInfo = () => {
      const { name: _, ...mine } = sanitizeEntry({
        skill: [4, 12, 5],
        bd: [4, 5, 8, 13, 1, 2],
        zs: [2, 0, 1, 1],
        ...entry,
      });
      connection.send('player_ready', { ...mine, id, openId: null, expLv: 1, dw: 0 });
    };
    connection.handlers.gameBanPick = (data) => {
      const online = new OnlineReferee(connection, data);
      referee = online;
      online.listener = {
        bansChanged({ turn }) {
          if (breaks === 'banning') finish('gone');
          if (turn === online.me) online.toggleBan(1 + Math.floor(12 * random()));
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
          if (breaks !== 'end')
            computer = new Computer(match.sides[online.me - 1], random, (input) => online.send(input));
          if (breaks === 'loading') finish('gone');
          else online.battleReady(match);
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
      if (breaks === 'entering') finish('gone');
      else online.banScreenReady();
    };
  });
}
