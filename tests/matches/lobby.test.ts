import { describe, expect, it, test, vi } from 'vitest';
import { decodeNum, encodeNum, encodeTagNum } from '../../src/core/encoding.ts';
import { ranks } from '../../src/core/matchRanks.ts';
import type { PvpRecord } from '../../src/core/records.ts';
import type { Node } from '../../src/engine/node.ts';
import type { BanCell } from '../../src/matches/ban/banCell.ts';
import type { MatchField } from '../../src/matches/battle/matchField.ts';
import type { MatchRecord } from '../../src/matches/core/entry.ts';
import { Match } from '../../src/matches/core/match.ts';
import type { Socket } from '../../src/matches/net/line.ts';
import { type Pushes, pushText } from '../../src/matches/net/protocol.ts';
import { challenger } from '../../src/matches/play/me.ts';
import { Practice } from '../../src/matches/play/practice.ts';
import type { Referee } from '../../src/matches/play/referee.ts';
import { settle } from '../../src/matches/play/settle.ts';
import type { Settings } from '../../src/settings.ts';
import type { Button } from '../../src/ui/button.ts';
import type { Counter } from '../../src/ui/counter.ts';
import type { Rack } from '../../src/ui/rack.ts';
import { startGame } from '../startGame.ts';

/** The server as a phone sees it: `say` lets it speak. */
const server = vi.hoisted(() => {
  const found: { line?: Socket; heard: string[] } = { heard: [] };
  globalThis.WebSocket = class {
    readyState = 1;
    constructor() {
      found.line = this as unknown as Socket;
      found.heard = [];
    }
    send(text: string) {
      found.heard.push(JSON.parse(text).action);
    }
    close() {}
  } as never;
  return found;
});
const say = <Action extends keyof Pushes>(action: Action, data: Pushes[Action]) =>
  server.line!.onmessage!({ data: pushText(action, data) });

const CARD = 1024;

interface Start {
  stars?: number;
  cards?: number;
  settings?: Partial<Settings>;
}

/** In the lobby. */
function begin({ stars = 1, cards = 0, settings }: Start = {}) {
  const bag = { items: cards ? [{ id: CARD, num: encodeNum(cards) }] : [], boxs: [], activity: [], equips: [] };
  const pvpData = { guide: 0, dwLv: encodeTagNum('dw', stars) } as PvpRecord;
  const world = startGame({
    save: { userData: { firstGame: false, stage: 260, bestStage: 260, bag, pvpData } },
    settings,
  });
  const { Main, Global, game, seconds, tap } = world;
  const tips: string[] = [];
  Main.showFlowTip = (text) => void tips.push(text);
  seconds(1.5);
  Main.open('pvpWindow');
  seconds(0.5);
  const part = <N extends Node>(
    name: string,
    window: 'pvpWindow' | 'banPick' | 'zhandou' | 'pvpEndGame' = 'pvpWindow',
  ) => game[window]!.find(name) as N;
  return Object.assign(world, {
    tips,
    part,
    press: (...at: Parameters<typeof part>) => tap(part(...at)),
    cells: () => part<Rack<BanCell>>('cells', 'banPick').items,
    cards: () => decodeNum(Global.getBagItemById('items', CARD)?.num),
    user: world.PlayerInfo.userData,
    open: () => (['banPick', 'zhandou', 'pvpEndGame'] as const).filter((name) => game[name]),
    /** Nobody is sought: the doors lead somewhere again. */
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

test('the start button leads through the bans into a match, and its result back into the lobby or into the next search', () => {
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
  // The turn is over.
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

describe('a search', () => {
  const welcome = () => {
    server.line!.onopen!();
    say('userInfo', { canEnter: true });
  };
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
        expect(server.heard).toEqual(['login', 'player_ready', 'player_leaveRoom']);
      },
    ],
    [
      'is refused',
      ONLINE,
      '维护中',
      ({ press, seconds }) => {
        say('userInfo', { canEnter: false, msg: '维护中' });
        seconds(1);
        press('startBtn');
      },
    ],
    [
      'loses its line',
      ONLINE,
      '您掉线了',
      ({ seconds }) => {
        welcome();
        seconds(3);
        server.line!.onclose!();
      },
    ],
    [
      'finds somebody who leaves',
      ONLINE,
      '对方已离开',
      ({ press, part, seconds }) => {
        welcome();
        say('findPlayer', { playerId: 7 });
        seconds(1.5);
        expect(part('cancelBtn').active).toBe(false);
        press('cancelBtn');
        say('playerLeaveRoom', undefined);
      },
    ],
    [
      'finds somebody who waits in vain for a hidden page',
      ONLINE,
      '对方加载超时',
      () => {
        welcome();
        say('findPlayer', { playerId: 7 });
        say('gameBanPick', MEETING);
        say('errorOut', '对方加载超时');
      },
    ],
  ])('that %s leaves the lobby as it was', (_, settings, tip, end) => {
    const world = begin({ settings });
    world.press('startBtn');
    world.seconds(0.5);
    end(world);
    expect(world.idle()).toBe(true);
    world.seconds(30);
    expect([world.open(), [...new Set(world.tips)]]).toEqual([[], tip ? [tip] : []]);
  });

  it('meets the computer where no server answers', () => {
    const { press, seconds, open, part } = begin({ settings: ONLINE });
    press('startBtn');
    seconds(2.9);
    expect([open(), part('cancelBtn').active]).toEqual([[], true]);
    while (open().length === 0) seconds(1);
    expect(open()).toEqual(['banPick']);
  });
});

test('whoever bans second waits for his turn, sees what the other has done, and is let go when the line breaks', () => {
  const { press, seconds, open, cells, tap, tips, part, idle } = begin({ settings: ONLINE });
  press('startBtn');
  server.line!.onopen!();
  say('userInfo', { canEnter: true });
  say('gameBanPick', MEETING);
  seconds(1);
  const choose = (kind: number) => {
    tap(cells()[kind - 1]);
    seconds(0.5);
  };
  const title = () => part<Node & { text: string }>('titleLb', 'banPick').text;
  say('gameBPInto', undefined);
  choose(5);
  expect([title(), part<Button>('okBtn', 'banPick').enabled]).toEqual(['等待对手选择', false]);
  say('banPicEnd', { player: 1, bp1: [3], bp2: [] });
  choose(3);
  choose(5);
  press('okBtn', 'banPick');
  expect([title(), tips]).toEqual(['请选择禁用炮台', ['不能改变对手的选择']]);
  expect(server.heard.slice(-3)).toEqual(['gameBPLoaded', 'playerBanPick', 'playerBanPickOk']);
  server.line!.onclose!();
  seconds(1);
  expect([open(), tips.at(-1), idle()]).toEqual([[], '您掉线了', true]);
});

describe('a result', () => {
  /** Of a match that nobody has fought. */
  function end(start: Start, won: boolean) {
    const world = begin(start);
    const referee = new Practice(challenger());
    let record: MatchRecord | undefined;
    const heard: Partial<Referee['listener']> = {
      bans() {},
      count() {},
      begins(it) {
        record = it;
      },
    };
    referee.listener = heard as Referee['listener'];
    referee.join();
    referee.confirmBan();
    while (!record) world.seconds(1);
    const match = new Match(record);
    const settled = settle(record, won);
    world.Main.open('pvpEndGame', { match, won, loser: won ? 2 : 1, surrendered: false, settled });
    world.seconds(3);
    return world;
  }
  const result = 'pvpEndGame';

  it.each([
    ['a defeat that has cost a star', { stars: 5, cards: 3 }, false, true],
    ['a defeat without a card', { stars: 5 }, false, false],
    ['a defeat of who has no star to lose', { stars: 1, cards: 3 }, false, false],
    ['a victory', { stars: 5, cards: 3 }, true, false],
  ])('offers a star card after the right one: %s', (_, start, won, offered) => {
    expect(end(start, won).part('baoxingBtn', result).active).toBe(offered);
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

  it('keeps star and card while the line is down, and says when the last card is gone', () => {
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
