/*
 * Plays sharing through a started game: sending a share, deciding whether it counted, and paying
 * for it, for friends who joined and for recordings. The usual path is begin, which starts a world
 * from a save, then a change to the fake host or the services that fixes their answer, then a
 * share and the player's return through host.show. Replacements made after begin still take
 * effect, except for the recorder, which needs a new Sharing instance. Results are read from the
 * player's records, the tips on screen and the calls the fakes received.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { getStoreMoneyBaseNum } from '../../src/core/economy.ts';
import { decodeGold } from '../../src/core/gold.ts';
import { NumMath } from '../../src/core/numMath.ts';
import { claimReward } from '../../src/core/rewardList.ts';
import { shareNeedNum } from '../../src/data/quests.ts';
import { pageLifecycle } from '../../src/host/lifecycle.ts';
import { defaultServices, type Services, useServices } from '../../src/host/services.ts';
import { readInvitation } from '../../src/rewards/invitations.ts';
import { newDay } from '../../src/rewards/newDay.ts';
import { recordButton } from '../../src/rewards/recording.ts';
import { Share as Sharing } from '../../src/rewards/share.ts';
import { claimDailyShare, goals } from '../../src/rewards/shareRewards.ts';
import { publish } from '../../src/singletons.ts';
import type { Button } from '../../src/ui/button.ts';
import type { RewardRow } from '../../src/ui/rewardRow.ts';
import { startGame } from '../startGame.ts';

/**
 * One friend is enough for t50_1 but not for t50_2, although both hold num 1; the goals test
 * depends on that difference. A done of 0 means that the reward has not been taken.
 */
const FRIENDS = { s1: { num: 3, done: 0 }, t50_1: { num: 1, done: 0 }, t50_2: { num: 1, done: 0 } };

// Services and stubbed globals outlive a world, so without this reset one test's replacements
// would answer in the next.
afterEach(() => {
  useServices();
  vi.unstubAllGlobals();
});

/**
 * The given userData is spread last, so a test can override the default stage 10. Two seconds pass
 * before the world is handed over, which lets the start of the game finish.
 */
function begin(userData = {}, channel = '0') {
  const save = { userData: { bestStage: 10, stage: 10, ...userData }, shareData: FRIENDS };
  const world = startGame({ save, settings: { channel } });
  world.seconds(2);
  // This is a function because the list can change after a press; each call reads the rows that
  // are active now. It needs shareNode to be open already.
  const rows = () => world.game.shareNode!.find('content')!.children.filter(({ active }) => active) as RewardRow[];
  const press = (button: Button) => {
    world.tap(button);
    world.seconds(1);
  };
  return Object.assign(world, { rows, press });
}

it('grants a cannon for sharing the game, once a day', () => {
  const { Main, PlayerInfo, host, rows, press, seconds, stage } = begin();
  Main.open('shareNode');
  seconds(1);
  press(rows()[0].button);
  expect(new URLSearchParams(host.shared[0].query).get('inviter')).toBe(String(PlayerInfo.userData.id));
  // The same first row is pressed twice: the first press sent the share, and this one takes the
  // reward that it earned.
  press(rows()[0].button);
  press(stage.root.find('getBtn') as Button);
  seconds(3);
  expect(PlayerInfo.boxData.haveBoxType1.filter(({ lv }) => lv === 10)).toHaveLength(1);
  expect(claimDailyShare()).toEqual([]);
  // Sharing stays possible after the day's reward is gone: the second message goes out although
  // claimDailyShare has just returned nothing.
  press(stage.root.find('shareBtn') as Button);
  expect(host.shared).toHaveLength(2);
});

it('rewards each goal that friends have reached once', () => {
  begin({ todyShared: true });
  // claimReward takes a position, not a name, so this lookup works only while goals and
  // shareNeedNum list their keys in the same order.
  const claim = (goal: keyof typeof shareNeedNum) => claimReward(goals, Object.keys(shareNeedNum).indexOf(goal));
  expect([claim('t50_1'), claim('t50_1'), claim('t50_2')]).toEqual([[{ kind: 'diamond', num: 50 }], [], []]);
  // Shadow cannons aren't unlocked yet.
  const [cannon] = claim('s1') as { id: number; star: number }[];
  // The pattern accepts ids 113 to 118 with star 1, so the test does not depend on which of these
  // cannons is given.
  expect(`${cannon.id} ${cannon.star}`).toMatch(/^11[3-8] 1$/);
});

it.each([
  [2.4, false],
  [2.6, true],
])('if the host reports no result, a share counts when the player was away for %d s: %s', (away, counts) => {
  const { PlayerInfo, Share, host, seconds } = begin();
  // With 'unknown' the host leaves the outcome open, so the time away decides. The limit lies
  // between the two rows, above 2.4 s and at most 2.6 s.
  host.sharing.share = (_message, done) => done('unknown');
  const done = vi.fn();
  Share.share(done);
  seconds(away);
  expect(PlayerInfo.userData.todyShared).toBeFalsy();
  host.show();
  // A second return must not count the same share again: done is called once after 2.6 s and not
  // at all after 2.4 s, which Number(counts) expresses as 1 or 0.
  host.show();
  expect([Boolean(PlayerInfo.userData.todyShared), done.mock.calls.length]).toEqual([counts, Number(counts)]);
});

it.each([
  ['wxPay', '分享成功'],
  ['HORTOR_AGENT', '分享成功'],
  ['0', '分享失败'],
])('on channel %s a player who returns at once sees %s, but sharing a visit always succeeds', (channel, result) => {
  const { Share, host, tips } = begin({}, channel);
  host.sharing.share = (_message, done) => done('unknown');
  Share.share();
  host.show();
  // A shareTime of 0 asks for no time away, so even an immediate return succeeds on channel '0',
  // where the share before it failed with 分享失败 (share failed).
  Share.share(undefined, { shareTime: 0 });
  host.show();
  expect(tips).toEqual([result, '分享成功']);
});

// The columns are the channel, the fields its message must contain, and whether the share counts
// before the player returns. Fields that are not listed go unchecked, so the empty object for 4399
// only demands that some message arrives.
it.each([
  ['wxPay', { title: '来', imageUrl: 'https://dudu.example/share.png', query: 'inviter=1234&visit=1' }, false],
  ['4399', {}, true],
  ['jfsdk', { quote: '来', shareId: '1234&visit=1', thumbnail: 'https://dudu.example/share.png' }, false],
  ['4686', { shareType: 0, authorName: '嘟嘟守殿', link: 'https://dudu.example/?a=1&inviter=1234' }, true],
])('a service receives the message in the format of channel %s', (channel, message, atOnce) => {
  // The address already has a parameter, so the link for 4686 shows that inviter is added after
  // a=1 instead of replacing it.
  vi.stubGlobal('location', { href: 'https://dudu.example/?a=1' });
  vi.stubGlobal('lx', {});
  const { Share, PlayerInfo, host, tips } = begin({}, channel);
  const share = vi.fn<NonNullable<Services['share']>>();
  useServices({ ...defaultServices, share });
  const send = () => Share.share(undefined, { text: '来', query: { visit: 1 } });
  send();
  // The empty host.shared shows that the service takes the place of the host's own sharing;
  // otherwise the player would be asked twice.
  expect([share.mock.lastCall?.[1], host.shared]).toMatchObject([message, []]);
  expect(PlayerInfo.userData.haveShared ?? false).toBe(atOnce);
  host.show();
  expect(PlayerInfo.userData.haveShared).toBe(true);
  // The third argument reports failure. The return that follows must not turn the failed share
  // into a success, so exactly one more tip is expected.
  share.mockImplementation((_by, _message, fail) => fail());
  send();
  host.show();
  expect(tips).toEqual(['分享成功', channel === 'jfsdk' ? '分享失败，请尝试重启' : '分享失败']);
});

describe('invited friends', () => {
  const PAST = { 50: 2, 100: 0, 300: 0 };
  // The four goals show where a report ends up: came feeds both s1 and s20, past[50] feeds t50_3
  // and past[100] feeds t100_1. A report of 4 with PAST therefore gives [4, 4, 2, 0].
  const counts = ({ PlayerInfo: { shareData } }: ReturnType<typeof begin>) =>
    ['s1', 's20', 't50_3', 't100_1'].map((goal) => shareData[goal].num);

  it('are requested every three minutes after a share, and their number never decreases', () => {
    // After the first valid report come four malformed ones, which must change nothing. The last
    // has a lower came, 2 against 4, which is ignored, but its past[100] of 1 is still taken over.
    const answers: unknown[] = [
      { came: 4, past: PAST },
      undefined,
      'many',
      { came: 'x', past: { 50: Number.NaN, 100: -3 } },
      { came: 1e99, past: null },
      { came: 2, past: { ...PAST, 100: 1 } },
    ];
    const world = begin();
    const getRequestShare = vi.fn<Services['getRequestShare']>((_player, answer) => answer(answers.shift() as never));
    useServices({ ...defaultServices, getRequestShare });
    world.seconds(181);
    expect(getRequestShare).not.toHaveBeenCalled();
    world.Share.share();
    // The second share must not start a second timer: six intervals of 180 s have to give six
    // requests, not twelve.
    world.Share.share();
    // The copy is needed because every round shifts one answer off the array. A map over answers
    // itself would skip the indexes that have vanished and stop after three rounds.
    const seen = [...answers].map(() => {
      world.seconds(180);
      return counts(world);
    });
    expect(seen).toEqual([...Array(5).fill([4, 4, 2, 0]), [4, 4, 2, 1]]);
    expect(getRequestShare).toHaveBeenCalledTimes(6);
    getRequestShare.mockImplementation(() => {
      throw new Error('offline');
    });
    expect(() => world.seconds(180)).toThrow('offline');
    expect(counts(world)).toEqual([4, 4, 2, 1]);

    getRequestShare.mockClear();
    getRequestShare.mockImplementation(() => {});
    // A new game on the same storage remembers that the player has shared, so it sends its request
    // after three minutes without another share.
    startGame({ storage: world.storage }).seconds(181);
    expect(getRequestShare).toHaveBeenCalledTimes(1);
  });

  it('are rewarded only once, even when the goals start again', () => {
    const world = begin();
    useServices({ ...defaultServices, getRequestShare: (_player, answer) => answer({ came: 23, past: PAST }) });
    world.Share.share();
    world.seconds(180);
    for (let at = 0; at < goals.size; at++) claimReward(goals, at);
    newDay();
    world.seconds(180);
    // The service still reports 23 after the new day, but 20 of these friends are already paid
    // for, so s1 and s20 start again from 3. The number for t50_3 stays at 2.
    expect(counts(world)).toEqual([3, 3, 2, 0]);
  });

  it('are listed as goals from the start if a service counts them', () => {
    const { Main, rows, seconds } = begin();
    // The function never answers, so its mere presence is what puts the goals in the list.
    useServices({ ...defaultServices, getRequestShare() {} });
    Main.open('shareNode');
    seconds(1);
    expect(rows().length).toBeGreaterThan(4);
  });
});

it('pays gold for sharing a recording, on hosts that can record', () => {
  const { PlayerInfo, Share, host, press, seconds, stage } = begin();
  Share.startRecord();
  expect(Share.recording).toBe(false);
  let finish = (_path: string) => {};
  const recorder = {
    start: vi.fn(),
    stop: () => finish('play.mp4'),
    onStop: (callback: typeof finish) => (finish = callback),
  };
  // The mock records a call before running it, so the length is 1 during the first call, which
  // fails, and 2 during the second, which succeeds.
  const shareVideo = vi.fn((_video, done) => done(shareVideo.mock.calls.length > 1 ? 'sent' : 'failed'));
  Object.assign(host.sharing, { recorder, shareVideo });
  // The instance from begin was made while the host had no recorder, so a new one takes its place
  // once the recorder exists.
  publish('Share', new Sharing());
  const button = stage.root.add(recordButton()).children[0] as Button;
  button.parent!.order = 99;
  press(button);
  seconds(4);
  // The badge reads 00:05 because press lets one second pass and four more follow.
  expect([recorder.start.mock.lastCall, button.find('badge')!.children[0]]).toMatchObject([[60], { text: '00:05' }]);
  press(button);
  button.parent!.destroy();
  seconds(1);

  const gold = () => decodeGold(PlayerInfo.userData.monT)!;
  const before = gold();
  for (let i = 0; i < 2; i++) {
    // This runs before each press, so the second round proves that the failed first attempt paid
    // nothing.
    expect(gold()).toEqual(before);
    press(stage.root.find('shareVideo') as Button);
  }
  expect(gold()).toEqual(NumMath.add(before, NumMath.multi(getStoreMoneyBaseNum(), 50)));
  expect(shareVideo.mock.lastCall?.[0].path).toBe('play.mp4');
});

it('suggests a recording only if no other one waits to be shared', () => {
  const { Share, game, seconds, stage } = begin();
  const hint = stage.root.add(recordButton()).children[1];
  const hintsAfter = (time: number) => {
    seconds(time);
    return hint.active;
  };
  expect(hintsAfter(21)).toBe(true);
  Share.gameRecordVideoPath = 'play.mp4';
  expect(hintsAfter(23)).toBe(false);
  // Closing videoGetMoney ends the wait for the recording, so the hint can appear again.
  game.videoGetMoney!.close();
  expect(hintsAfter(21)).toBe(true);
});

describe('an invitation to a visit', () => {
  const query = { visit: '1', id: '58684', score: '991', rank: '28', name: '数学课代表', vip: '3' };

  it('asks the player first, and then opens the visit', () => {
    const { game, host, seconds, tap, stage } = begin();
    host.show(query);
    seconds(1);
    expect(game.visit).toBeUndefined();
    tap(stage.root.find('yes')!);
    seconds(1);
    expect(game.visit!.find('nameLb')).toMatchObject({ text: '数学课代表' });
  });

  it('is read from the page address once, after a new player has finished the tutorial', () => {
    const page = new URL(`https://dudu.example/?channel_id=7&${new URLSearchParams(query)}`);
    vi.stubGlobal('location', page);
    // Writing the new href back into the stubbed page lets a later start see the address as the
    // game left it.
    vi.stubGlobal('history', { replaceState: (_state: unknown, _title: string, { href }: URL) => (page.href = href) });
    const open = (userData: object) => {
      const world = startGame({ save: { userData: { bestStage: 10, stage: 10, ...userData } } });
      // The real reader replaces the fake one before any time passes, because the address is read
      // during the two seconds that follow.
      world.host.lifecycle.takeQuery = pageLifecycle.takeQuery;
      world.seconds(2);
      return world;
    };
    const { game, PlayerInfo, seconds } = open({ firstGame: true, firstGameGuideStep: 0, bestStage: 0, stage: 0 });
    // During the tutorial the player is not asked, and visit must stay in the address or the
    // invitation would be lost.
    expect([game.yesOrNo, page.searchParams.get('visit')]).toEqual([undefined, '1']);
    PlayerInfo.userData.firstGame = false;
    PlayerInfo.saveUserData('userData');
    seconds(1);
    expect([page.search, open({}).game.yesOrNo]).toEqual(['?channel_id=7', undefined]);
    // Putting the parameters back brings the question up again, which proves that its absence
    // above came from the cleaned address.
    page.search = new URLSearchParams(query).toString();
    expect(open({}).game.yesOrNo).toBeDefined();
    vi.unstubAllGlobals();
  });

  // Only a new player's inviter is kept, and it must be a positive id other than their own, which
  // is 1234 here; otherwise 0 is saved.
  it.each<[userData: object, inviter: string, kept: number]>([
    [{ firstGame: true, bestStage: 0, stage: 0 }, '7654321', 7654321],
    [{ firstGame: true, bestStage: 0, stage: 0 }, '1234', 0],
    [{ firstGame: true, bestStage: 0, stage: 0 }, '-5', 0],
    [{}, '7654321', 0],
  ])('saves who invited a new player: %j by %s', (userData, inviter, kept) => {
    const world = startGame({ save: { userData: { bestStage: 10, stage: 10, ...userData } } });
    world.host.lifecycle.takeQuery = ([key]) => (key === 'inviter' ? { inviter } : undefined);
    world.seconds(2);
    expect(world.PlayerInfo.userData.inviter).toBe(kept);
  });

  it.each([
    { visit: '' },
    { id: '' },
    { id: '1e9' },
    { rank: '-1' },
    { score: '99999999999' },
    { name: '<b>x' },
    { name: '   ' },
    { name: '%E5%93%88' },
    { name: 'a\u202eb' },
  ])('is ignored with %j', (wrong) => expect(readInvitation({ ...query, ...wrong })).toBeUndefined());
  it('is ignored if a value is missing', () => {
    const { name, ...rest } = query;
    expect([readInvitation(rest), readInvitation({})]).toEqual([undefined, undefined]);
  });
});
