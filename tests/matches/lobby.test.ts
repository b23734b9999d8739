import { describe, expect, it, onTestFinished, test, vi } from 'vitest';
import { encodeNum, encodeTagNum, ZERO } from '../../src/core/encoding.ts';
import { ranks, useRanks } from '../../src/core/matchRanks.ts';
import type { PvpRecord } from '../../src/core/records.ts';
import { resManager } from '../../src/core/resManager.ts';
import { CANNON } from '../../src/data/matches.ts';
import type { Node } from '../../src/engine/node.ts';
import { defaultServices, useServices } from '../../src/host/services.ts';
import type { BanCell } from '../../src/matches/ban/banCell.ts';
import type { MatchField } from '../../src/matches/battle/matchField.ts';
import type { MatchRecord } from '../../src/matches/core/entry.ts';
import { Match } from '../../src/matches/core/match.ts';
import { numbered, type Pushes, pushText } from '../../src/matches/net/protocol.ts';
import type { Socket } from '../../src/matches/net/serverConnection.ts';
import { ComputerReferee } from '../../src/matches/play/computerReferee.ts';
import { playerProfile } from '../../src/matches/play/myEntry.ts';
import type { Referee } from '../../src/matches/play/referee.ts';
import { settle } from '../../src/matches/play/settle.ts';
import type { Settings } from '../../src/settings.ts';
import type { Button } from '../../src/ui/button.ts';
import type { Counter } from '../../src/ui/counter.ts';
import type { NodeGrid } from '../../src/ui/nodeGrid.ts';
import { startGame } from '../startGame.ts';
import { matchRecord } from './matchRecord.ts';

/** A fake match server. `push` sends a message from it. */
const server = vi.hoisted(() => {
  const found: { socket?: Socket; received: string[]; loginMatch?: unknown; search?: unknown } = { received: [] };
  globalThis.WebSocket = class {
    readyState = 1;
    constructor() {
      found.socket = this as unknown as Socket;
      found.received = [];
    }
    send(text: string) {
      const { action, msg } = JSON.parse(text);
      found.received.push(action);
      if (action === 'login') found.loginMatch = msg.match;
      if (action === 'player_ready') found.search = msg.search;
    }
    close() {
      this.readyState = 3;
    }
  } as never;
  return found;
});
const push = <Action extends keyof Pushes>(action: Action, data: Pushes[Action]) =>
  server.socket!.onmessage!({ data: pushText(action, data) });

const CLOSED = 3;
const CARD = 1024;

interface Start {
  stars?: number;
  cards?: number;
  vip?: number;
  settings?: Partial<Settings>;
}

/** Starts the game and opens the lobby. */
function begin({ stars = 1, cards = 0, vip = 0, settings }: Start = {}) {
  const bag = { items: cards ? [{ id: CARD, num: encodeNum(cards) }] : [], boxs: [], activity: [], equips: [] };
  const pvpData = { guide: 0, dwLv: encodeTagNum('dw', stars) } as PvpRecord;
  const world = startGame({
    save: { userData: { stage: 260, bestStage: 260, bag, pvpData, vip: { lv: vip, exp: ZERO, giftGeted: [] } } },
    settings,
  });
  const { Main, game, seconds, tap } = world;
  seconds(1.5);
  Main.open('pvpWindow');
  seconds(0.5);
  const part = <N extends Node>(
    name: string,
    window: 'pvpWindow' | 'banPick' | 'zhandou' | 'pvpEndGame' = 'pvpWindow',
  ) => game[window]!.find(name) as N;
  return Object.assign(world, {
    part,
    press: (...at: Parameters<typeof part>) => tap(part(...at)),
    cells: () => part<NodeGrid<BanCell>>('cells', 'banPick').items,
    cards: () => world.held(CARD),
    user: world.PlayerInfo.userData,
    open: () => (['banPick', 'zhandou', 'pvpEndGame'] as const).filter((name) => game[name]),
    /** Returns whether the buttons of the lobby work, which means that no search is running. */
    idle() {
      seconds(1);
      tap(part('season'));
      seconds(0.5);
      const opens = game.matchRules !== undefined;
      game.matchRules?.close();
      seconds(0.5);
      return opens;
    },
  });
}

test('the start button leads to the bans and the match, and the result leads to the lobby or the next search', () => {
  const { press, part, cells, open, seconds, tap, tips, game, idle } = begin();
  press('recordBtn');
  expect([open(), tips]).toEqual([[], ['没有录像']]);
  press('startBtn');
  press('startBtn');
  press('season');
  seconds(2);
  expect([open(), game.matchRules]).toEqual([['banPick'], undefined]);
  for (const kind of [4, 9]) {
    tap(cells()[kind - 1]);
    seconds(0.4);
  }
  press('okBtn', 'banPick');
  // The player's turn is over, so this has no effect.
  tap(cells()[0]);
  seconds(12);
  expect(open()).toEqual(['zhandou']);
  const { match } = part<MatchField>('matchField', 'zhandou').side;
  const { bp1, bp2 } = match.record;
  expect([bp1, bp2.length, bp2.includes(9)]).toEqual([[9], 1, false]);

  match.end(2, 'hp');
  seconds(3);
  expect(open()).toEqual(['zhandou', 'pvpEndGame']);
  seconds(3);
  press('againBtn', 'pvpEndGame');
  seconds(3);
  expect([open(), ranks.stars()]).toEqual([['banPick'], 2]);
  game.banPick!.close();
  expect(idle()).toBe(true);
  press('recordBtn');
  seconds(1);
  expect(part<MatchField>('matchField', 'zhandou').side.match.record.bp1).toEqual([9]);
});

const MEETING: Pushes['gameBanPick'] = {
  index: 1,
  name1: 'a',
  name2: 'b',
  lv1: 300,
  lv2: 1,
  zs1: [1, 0, 0, 0],
  zs2: [0, 0, 0, 0],
};
const ONLINE = { test: false, pvpServer: 'ws://matches' };

/** Accepts a login. `left`, `won`: match ids with this result, from a server that supports match ids. */
const welcome = (since?: number, left?: unknown[], won?: unknown[]) => {
  server.socket!.onopen!();
  const { loginMatch } = server;
  push('userInfo', { canEnter: true, since, left: left?.includes(loginMatch), won: won?.includes(loginMatch) });
};

describe('a search', () => {
  it.each<
    [how: string, settings: Partial<Settings>, tip: string | undefined, (world: ReturnType<typeof begin>) => void]
  >([
    ['is cancelled at once', { test: false }, undefined, ({ press }) => press('cancelBtn')],
    [
      'is cancelled later',
      ONLINE,
      undefined,
      ({ press, seconds }) => {
        welcome();
        seconds(4);
        press('cancelBtn');
        seconds(0.1);
        expect(server.received).toEqual(['login', 'player_ready', 'player_leaveRoom']);
      },
    ],
    [
      'is refused',
      ONLINE,
      '维护中',
      ({ press, seconds }) => {
        push('userInfo', { canEnter: false, msg: '维护中' });
        seconds(1);
        press('startBtn');
      },
    ],
    [
      'loses its connection',
      ONLINE,
      '您掉线了',
      ({ seconds }) => {
        welcome();
        seconds(3);
        server.socket!.onclose!();
      },
    ],
    [
      'finds an opponent while the game is in the background',
      ONLINE,
      '加载超时',
      () => {
        welcome();
        push('findPlayer', { playerId: 7 });
        push('gameBanPick', MEETING);
        push('errorOut', '加载超时');
      },
    ],
  ])('returns to the lobby if it %s', (_, settings, tip, end) => {
    const world = begin({ settings });
    world.press('startBtn');
    world.seconds(0.5);
    end(world);
    expect(world.idle()).toBe(true);
    world.seconds(30);
    expect([world.open(), [...new Set(world.tips)]]).toEqual([[], tip ? [tip] : []]);
  });

  it('continues if the opponent leaves before or during the bans, with the time that the player has waited', () => {
    const { press, part, seconds, open, tips } = begin({ settings: ONLINE });
    press('startBtn');
    welcome();
    push('findPlayer', { playerId: 7 });
    seconds(1.5);
    press('cancelBtn');
    expect(part('cancelBtn').active).toBe(false);
    push('playerLeaveRoom', undefined);
    expect(part('cancelBtn').active).toBe(true);
    welcome();
    seconds(0.5);
    const { search } = server;
    push('gameBanPick', MEETING);
    seconds(12);
    push('playerLeaveRoom', undefined);
    seconds(0.5);
    welcome();
    seconds(1);
    expect([open(), tips]).toEqual([[], Array(2).fill('对方已离开')]);
    expect([server.received, server.search]).toEqual([['login', 'player_ready', 'player_changeDanJi'], search]);
  });

  it.each(['bans', 'battle'])(
    'continues if the opponent leaves before the pictures of the %s have loaded',
    async (late) => {
      const { press, seconds, open, tips } = begin({ settings: ONLINE });
      press('startBtn');
      welcome();
      seconds(1);
      const { matches } = resManager.bundles;
      if (late === 'bans') delete resManager.bundles.matches;
      push('gameBanPick', MEETING);
      seconds(1);
      if (late === 'battle') {
        delete resManager.bundles.matches;
        const { player1, player2, ...rules } = matchRecord({}, {});
        push('gameStart', { ...rules, timeLimit: 300, at: 1, ...numbered(player1, 1), ...numbered(player2, 2) });
      }
      push('playerLeaveRoom', undefined);
      for (let left = 10; left > 0 && tips.length === 0; left--) seconds(1);
      resManager.bundles.matches = matches;
      seconds(0.5);
      expect([open(), tips]).toEqual([[], ['对方已离开']]);
      welcome();
      seconds(1);
      expect(server.received).toContain('player_ready');
    },
  );

  it('leaves the queue while the game is in the background', () => {
    const { press, seconds, host } = begin({ settings: ONLINE });
    press('startBtn');
    welcome();
    seconds(3);
    const before = server.socket!;
    host.hide();
    expect(before.readyState).toBe(CLOSED);
    host.show();
    welcome();
    seconds(1);
    expect([server.socket !== before, server.received]).toEqual([true, ['login', 'player_ready']]);
  });

  it('finds the computer if no server answers', () => {
    const { press, seconds, open, part } = begin({ settings: ONLINE });
    press('startBtn');
    seconds(2.9);
    expect([open(), part('cancelBtn').active]).toEqual([[], true]);
    while (open().length === 0) seconds(1);
    expect(open()).toEqual(['banPick']);
  });
});

test('a server can count down before and after the bans, and restart them', () => {
  const { press, seconds, tips, part } = begin({ settings: ONLINE });
  press('startBtn');
  welcome();
  push('findPlayer', { playerId: 7 });
  for (const action of ['start', 'startBP'] as const) push(action, 2);
  expect(tips).toEqual(['准备开始2', '准备开始2']);
  push('gameBanPick', { ...MEETING, index: 0 });
  seconds(1);
  const title = () => part<Node & { text: string }>('titleLb', 'banPick').text;
  const titles = [1, 2, 0].map((player) => {
    push('banPicEnd', { player: player as 0 | 1 | 2, bp1: [], bp2: [] });
    return title();
  });
  expect(titles).toEqual(['等待对手选择', '等待开始', '请选择禁用炮台']);
  push('start', 1);
  expect([title(), tips.length]).toEqual(['准备开始1', 2]);
});

test('a match against the computer uses the rules that the server sends', () => {
  const { press, seconds, cells, tap, part } = begin({ settings: ONLINE });
  press('startBtn');
  welcome();
  const dragon = { damage: 7, Range: 1, interval: 1 };
  push('playerChangeDanJi', {
    timeLimit: 90,
    monsterMax: 50,
    bpNum: 2,
    monsterData: { hp: 600, speed: 0.8, type: 0, damage: 30 },
    boxConfig: { [CANNON.dragon]: dragon },
  });
  seconds(2);
  for (const kind of [4, 9]) {
    tap(cells()[kind - 1]);
    seconds(0.4);
  }
  press('okBtn', 'banPick');
  seconds(12);
  const { side } = part<MatchField>('matchField', 'zhandou');
  const { bp1, bp2, gameTimeLimit, monsterMax, monsterJGPer } = side.match.record;
  expect([bp1, new Set([...bp1, ...bp2]).size]).toEqual([[4, 9], 4]);
  expect([gameTimeLimit, monsterMax, monsterJGPer]).toEqual([90, 50, 0.9]);
  side.spawn(false);
  expect(side.portals.at(-1)!.data).toMatchObject({ hp: 600, speed: 0.8, damage: 30 });
  expect([...side.grid.cannons()].map(({ baseDamage }) => baseDamage)).toEqual([7]);
});

test('player 2 waits for their turn to ban, sees the first ban, and returns to the lobby if the connection breaks', () => {
  const { press, seconds, open, cells, tap, tips, part, idle } = begin({ settings: ONLINE });
  press('startBtn');
  server.socket!.onopen!();
  push('userInfo', { canEnter: true });
  push('gameBanPick', MEETING);
  seconds(1);
  const choose = (kind: number) => {
    tap(cells()[kind - 1]);
    seconds(0.5);
  };
  const title = () => part<Node & { text: string }>('titleLb', 'banPick').text;
  push('gameBPInto', undefined);
  choose(5);
  expect([title(), part<Button>('okBtn', 'banPick').enabled]).toEqual(['等待对手选择', false]);
  push('banPicEnd', { player: 1, bp1: [3], bp2: [] });
  choose(3);
  choose(5);
  press('okBtn', 'banPick');
  expect([title(), tips]).toEqual(['请选择禁用炮台', ['不能改变对手的选择']]);
  expect(server.received.slice(-3)).toEqual(['gameBPLoaded', 'playerBanPick', 'playerBanPickOk']);
  server.socket!.onclose!();
  seconds(1);
  expect([open(), tips.at(-1), idle()]).toEqual([[], '您掉线了', true]);
});

describe('a match on a server', () => {
  const BEGUN = 1000;
  const [EARLIER, LATER] = [BEGUN - 500, BEGUN + 500];
  /** Time limit in seconds. Nobody plays, so player 1 loses the tie at the limit. */
  const LIMIT = 1;
  const ALL = 60 * LIMIT + 1;

  type World = ReturnType<typeof begin>;
  function fight(index: 0 | 1, frames: number, match?: string): World {
    const world = begin({ stars: 5, settings: ONLINE });
    world.press('startBtn');
    welcome();
    push('gameBanPick', { ...MEETING, index });
    world.seconds(1);
    const { player1, player2, ...rules } = matchRecord({}, {});
    push('gameStart', {
      ...rules,
      timeLimit: LIMIT,
      at: BEGUN,
      match,
      ...numbered(player1, 1),
      ...numbered(player2, 2),
    });
    world.seconds(1);
    for (let i = 0; i < frames; i++) push('gameUpdate', { data: i % 51 });
    return world;
  }

  /** Closes the page and opens the lobby in a new one. */
  const reload = (since: number, left?: string[], won?: string[]) => (world: World) => {
    world.seconds(0.1);
    world.host.hide();
    const next = startGame({ storage: world.storage, settings: ONLINE });
    next.seconds(1.5);
    server.socket = undefined;
    next.Main.open('pvpWindow');
    next.seconds(0.5);
    if (server.socket) welcome(since, left, won);
  };
  const breaks = (since: number, left?: string[], won?: string[]) => () => {
    server.socket!.onclose!();
    welcome(since, left, won);
  };

  it.each<[how: string, stars: number, me: 1 | 2, frames: number, then: (world: World) => void]>([
    ['closed before its first frame', 5, 1, 0, reload(EARLIER)],
    ['closed', 4, 1, 30, reload(EARLIER)],
    ['closed, and its server was restarted', 5, 1, 30, reload(LATER)],
    ['closed when it was won', 6, 2, ALL, reload(EARLIER)],
    ['closed when it was lost', 4, 1, ALL, reload(EARLIER)],
    ['whose connection breaks', 4, 1, 30, breaks(EARLIER)],
    ['whose server crashes', 5, 1, 30, breaks(LATER)],
    ['decided as a win in the background, before its server crashed', 6, 2, ALL, breaks(LATER)],
    ['whose server stops', 5, 1, 30, () => push('errorOut', '')],
    [
      'decided as a defeat in the background, and then left by the winner',
      4,
      1,
      ALL,
      () => push('gameEnd', { player: 2, taopao: true, showEnd: true }),
    ],
    [
      'decided as a win in the background, and then left by the loser',
      6,
      2,
      ALL,
      () => push('gameEnd', { player: 1, taopao: true, showEnd: true }),
    ],
    ['left by the opponent', 6, 1, 30, () => push('gameEnd', { player: 2, taopao: true, showEnd: true })],
  ])('gets the right stars: %s', (_, stars, me, frames, then) => {
    const world = fight(me === 1 ? 0 : 1, frames);
    then(world);
    world.seconds(1);
    expect(ranks.stars()).toBe(stars);
    // A beaten player hasn't surrendered.
    expect(world.tips.includes('对方认输')).toBe(stars > 5 && frames < ALL);
  });

  it.each<[how: string, kinds: string[], frames: number, then: () => void]>([
    ['played to the end', ['pvpEnd', 'ppRec'], ALL, () => push('gameEnd', { player: 1 })],
    ['cancelled', ['pvpError'], 30, () => push('errorOut', '服务器维护')],
  ])('is reported to the analytics service: %s', (_, kinds, frames, then) => {
    const reports = vi.fn();
    useServices({ ...defaultServices, errorReport: reports });
    onTestFinished(() => useServices());
    const { seconds } = fight(0, frames);
    seconds(1);
    then();
    seconds(1);
    expect(reports.mock.calls.map(([kind]) => kind)).toEqual(kinds);
    if (kinds[0] !== 'pvpEnd') return;
    const end = { p: 1, rs: 0, t: 'tie', gt: String(ALL), b: expect.stringMatching(/^\d+_\d_\d/) };
    expect(reports.mock.calls[0]![1]).toMatchObject(end);
  });

  it('has no result if the server reports none after the opponent has left', () => {
    const { seconds, tips, open, PlayerInfo, user } = fight(0, 30);
    seconds(0.1);
    push('gameEnd', { player: 2, taopao: true });
    seconds(3);
    expect([open(), tips, ranks.stars()]).toEqual([[], ['5秒后开始出怪', '对方已离开'], 5]);
    expect([PlayerInfo.pvpRecord, user.pvpData.online]).toEqual([undefined, undefined]);
  });

  const MATCH_ID = 'a-1';
  it.each<[how: string, stars: number, then: (world: World) => void]>([
    ['closed', 4, reload(LATER, [MATCH_ID])],
    ['closed, and its server was restarted', 5, reload(EARLIER, [])],
    ['whose connection breaks', 4, breaks(LATER, [MATCH_ID])],
    ['whose server crashes while an older one is running', 5, breaks(EARLIER, [])],
    ['whose server crashes while one without match ids is running', 5, breaks(EARLIER)],
    ['closed after the opponent had lost', 6, reload(LATER, [], [MATCH_ID])],
    ['whose connection breaks after the opponent has lost', 6, breaks(LATER, [], [MATCH_ID])],
  ])('gets the right stars by its match id, even if the server was restarted: %s', (_, stars, then) => {
    const world = fight(0, 30, MATCH_ID);
    then(world);
    world.seconds(1);
    expect(ranks.stars()).toBe(stars);
  });

  it('waits for the opponent before its first frame', () => {
    const { seconds, tips } = fight(0, 0);
    seconds(4);
    expect(tips).toEqual(['等待对手加载中']);
  });

  it('is settled later if no server can be reached afterwards', () => {
    const { seconds, open, press } = fight(0, 30);
    server.socket!.onclose!();
    seconds(8);
    expect([open(), ranks.stars()]).toEqual([[], 5]);
    press('startBtn');
    seconds(2.5);
    welcome(EARLIER);
    expect(ranks.stars()).toBe(4);
  });
});

test('a service can provide the ranks, and the lobby shows when it changes the stars', () => {
  let stars = 66;
  useRanks({ ...ranks, stars: () => stars, season: () => 'S99赛季', matchEnded: () => {} });
  onTestFinished(() => useRanks());
  const { part, seconds, tips } = begin({ stars: 5 });
  expect([part<Node & { text: string }>('seasonLb').text, tips]).toEqual(['S99赛季', []]);
  stars = 104;
  seconds(1.1);
  expect([playerProfile().entry.lv, tips]).toEqual([104, ['段位已刷新']]);
});

describe('a result', () => {
  /** Opens the result of a match that nobody has played. */
  function end(start: Start, won: boolean, seconds = 3) {
    const world = begin(start);
    const referee = new ComputerReferee(playerProfile());
    let record: MatchRecord | undefined;
    const received: Partial<Referee['listener']> = {
      bansChanged() {},
      countdown() {},
      battleStarts(it) {
        record = it;
      },
    };
    referee.listener = received as Referee['listener'];
    referee.banScreenReady();
    referee.confirmBans();
    while (!record) world.seconds(1);
    const match = new Match(record);
    const settled = settle(record, won);
    world.Main.open('pvpEndGame', { match, won, loser: won ? 2 : 1, surrendered: false, settled });
    world.seconds(seconds);
    return world;
  }
  const result = 'pvpEndGame';

  it.each([
    ['a defeat that has cost a star', { stars: 5, cards: 3 }, false, true],
    ['a defeat without a card', { stars: 5 }, false, false],
    ['a defeat of a player without stars to lose', { stars: 1, cards: 3 }, false, false],
    ['a victory', { stars: 5, cards: 3 }, true, false],
  ])('only offers a star card after a lost star: %s', (_, start, won, offered) => {
    expect(end(start, won).part('baoxingBtn', result).active).toBe(offered);
  });

  it('shows both levels if a win raises the player by two', () => {
    const { part, seconds } = end({ vip: 5, settings: { payGame: true } }, true, 1);
    const level = part<Node & { text: string }>('level', result);
    const before = level.text;
    seconds(2);
    expect([before, level.text]).toEqual(['1', '3']);
  });

  it('gives the lost star back once, for one card', () => {
    const { press, cards, tips, seconds, open, part } = end({ stars: 4, cards: 3 }, false);
    expect(ranks.stars()).toBe(3);
    for (let taps = 0; taps < 3; taps++) {
      press('baoxingBtn', result);
      seconds(3);
    }
    expect([ranks.stars(), cards(), tips]).toEqual([4, 2, ['保星成功，重新刷新段位']]);
    press('returnBtn', result);
    seconds(1);
    expect([open(), part<Counter>('cards').text]).toEqual([[], 'x2']);
  });

  it('keeps star and card while the connection is down, and says when there are no cards left', () => {
    const { press, Global, tips, user, cards } = end({ stars: 4, cards: 1 }, false);
    Global.lostConnect = true;
    press('baoxingBtn', result);
    expect([ranks.stars(), cards()]).toEqual([3, 1]);
    Global.lostConnect = false;
    user.bag.items = [];
    press('baoxingBtn', result);
    expect([ranks.stars(), tips.at(-1)]).toEqual([3, '保星卡不足']);
  });
});
