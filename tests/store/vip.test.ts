/*
 * Plays the VIP, month card and gift pack features in a real game built from a prepared save.
 * `begin` starts that game at a fixed time, lets it settle for two seconds and adds helpers that
 * find nodes, read labels and tap buttons. The tests then open windows and compare labels, red
 * dots and the save data. Time moves in two ways: `game.seconds` runs ticks, which also advance
 * the clock, while `useNow` makes the clock jump. Helpers such as `monthCardOffer` and
 * `packSecondsLeft` take no game, so they speak about the one started last.
 */
import { describe, expect, it } from 'vitest';
import { decodeNum, encodeNum, ZERO } from '../../src/core/encoding.ts';
import { offerPack, packSecondsLeft } from '../../src/core/giftPacks.ts';
import { useNow } from '../../src/core/now.ts';
import type { UserData } from '../../src/core/records.ts';
import { PAGE } from '../../src/data/pages.ts';
import { type VipFeature, vipFeatures, vipLevels } from '../../src/data/vip.ts';
import type { Label } from '../../src/engine/label.ts';
import type { Node } from '../../src/engine/node.ts';
import type { Settings } from '../../src/settings.ts';
import type { LevelTabs } from '../../src/store/levelTabs.ts';
import { hasMonthCardRedDot, monthCardOffer } from '../../src/store/monthCards.ts';
import type { Button } from '../../src/ui/button.ts';
import type { Tabs } from '../../src/ui/tabs.ts';
import { startGame } from '../startGame.ts';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
/**
 * Months count from 0, so this is 10 June 2026, 12:00 local time. Jumps of 13 hours or more
 * therefore land on the next calendar day.
 */
const NOON = new Date(2026, 5, 10, 12).getTime();
const SELLS = { payGame: true, cantPay: false, test: false };

/**
 * Fields in `user` replace the defaults, whereas `settings` replaces `SELLS` as a whole. The
 * balance starts at zero, so `diamonds()` equals what a test was paid, and stage 300 lies beyond
 * the stage 41 that opens the store.
 */
function begin(user: Partial<UserData> = {}, settings: Partial<Settings> = SELLS) {
  const game = startGame({
    now: NOON,
    settings,
    save: { userData: { stage: 300, bestStage: 300, diamond: ZERO, ...user } },
  });
  game.seconds(2);
  const find = <N extends Node>(name: string) => game.stage.root.find(name) as N;
  return Object.assign(game, {
    find,
    diamonds: () => decodeNum(game.PlayerInfo.userData.diamond),
    text: (name: string) => find<Label>(name).text,
    // Calls the handler directly, without a touch, then runs time so that windows can open or
    // close before the next check.
    tap(name: string, seconds = 1) {
      find<Button>(name).tapped();
      game.seconds(seconds);
    },
  });
}

/**
 * A node without a `redPoint` child counts as having no red dot.
 */
const hasRedDot = (node: Node): boolean => node.find('redPoint')?.active ?? false;

describe('VIP', () => {
  // Level 3 with only the first gift taken leaves the gifts of levels 2 and 3 to claim.
  const vip = { lv: 3, exp: encodeNum(7), giftGeted: [1] };

  it.each(['usual', 'early'] as const)('unlocks features at the level that lists them as privileges: %s', (table) => {
    // The `Record` type makes the compiler demand a text for each feature, so a new feature can't
    // be forgotten here.
    const privileges: Record<VipFeature, string> = {
      compose: '自动合成',
      add: '自动打造',
      chargesAway: '离线打造（最多增加400次）',
      doubleSpeed: '双倍速度',
      tripleSpeed: '三倍速度',
      tripleBossGift: '三倍boss奖励',
      doubleSalary: '双倍俸禄',
      tripleGoldAway: '三倍离线金币',
      doubleUfo: '双倍飞碟奖励',
      doubleFragments: '双倍碎片回收',
      doubleTrial: '试练塔可开启双倍速度',
      tripleTrial: '试练塔可开启三倍速度',
      skipTrial: '试练塔可使用跳过功能',
      doubleExperience: '对战双倍经验',
      tripleExperience: '对战三倍经验',
      brightName: '高亮昵称',
      brightRow: '排行榜炫彩背景',
    };
    // The first level that lists the text counts. Index 0 is level 1, and a text that is listed
    // nowhere gives -1 + 1 = 0.
    const levelOf = (text: string) => 1 + vipLevels[table].findIndex((level) => level.privileges.includes(text));
    const levels = Object.entries(privileges).map(([feature, text]) => [feature, levelOf(text)]);
    expect(vipFeatures[table]).toEqual(Object.fromEntries(levels));
  });

  it('does not ask for money where nothing can be bought', () => {
    const game = begin({ vip }, { payGame: true, cantPay: true });
    game.Store!.show('market');
    game.seconds(2);
    expect(game.text('vipNeed')).toBe('');
    game.tap('vipBtn');
    expect(game.text('need')).not.toContain('充值');
    expect(game.find('payBtn').active).toBe(false);
  });

  it('shows what is missing for the next level, and grants each gift once', () => {
    const game = begin({ vip });
    game.Store!.show('market');
    game.seconds(2);
    // The save holds 7 and the label asks for 193 more, which adds up to 200.
    expect(game.text('vipNeed')).toBe('再充193元就升级');
    expect(hasRedDot(game.find('vipBtn'))).toBe(true);

    game.tap('vipBtn');
    const tabs = game.find<LevelTabs>('levels');
    // Evaluated anew at each call, so it follows the claims below. Tab 0 stands for level 1, hence
    // `at + 1`.
    const claimable = () => tabs.children.flatMap((tab, at) => (hasRedDot(tab) ? [at + 1] : []));
    expect(claimable()).toEqual([2, 3]);
    expect(game.find<Button>('claimBtn').enabled).toBe(true);

    // Level 9 is above the player's level 3: its privileges can be read, but its gift can't be
    // claimed.
    tabs.tapped(9);
    expect(game.text('privileges')).toMatch(/·更多特权敬请期待\n·开通VIP9立即获得VIP9专属礼包$/);
    expect(game.find<Button>('claimBtn').enabled).toBe(false);

    for (const level of [2, 3]) {
      const before = decodeNum(game.PlayerInfo.userData.gem);
      tabs.tapped(level);
      game.tap('claimBtn');
      // Level 2 gives 3000 gems and level 3 gives 6000.
      expect(decodeNum(game.PlayerInfo.userData.gem) - before).toBe(3000 * (level - 1));
      expect(game.find<Button>('claimBtn').enabled).toBe(false);
      // Closes the popup with the gift and leaves five seconds for it to finish before the next
      // claim.
      game.tap('getBtn', 5);
    }
    expect(claimable()).toEqual([]);
    expect(game.PlayerInfo.userData.vip.giftGeted).toEqual([1, 2, 3]);
    expect(hasRedDot(game.find('vipBtn'))).toBe(false);
  });

  it('grants a gift once, even if a second finger claims it', () => {
    const game = begin({ vip });
    game.Main.open('vipDetails');
    game.seconds(1);
    const before = decodeNum(game.PlayerInfo.userData.gem);
    // Both calls come without a tick between them, so a button that is only disabled on the next
    // tick would pay 12000. The handler is called detached from its button and so can't rely on
    // `this`. The window opens at the player's own level, whose gift is 6000.
    const { tapped } = game.find<Button>('claimBtn');
    tapped();
    tapped();
    expect(decodeNum(game.PlayerInfo.userData.gem) - before).toBe(6000);
    game.seconds(1);
    // The popup closes as soon as the gift flies.
    game.tap('getBtn', 0.5);
    expect([game.game.gifting, game.game.getGiftItem]).toEqual([true, undefined]);
  });

  it('does not lead to the store while that is locked', () => {
    const game = begin({ stage: 20, bestStage: 20 });
    // Both ways to the store are tried in one game. The locked button shows the stage that opens
    // the store instead of its usual text, and a tap on it must not change the page.
    for (const [open, button] of [
      [() => game.Main.open('vipDetails'), 'payBtn'],
      [() => game.Main.open('vipTip', 'add'), 'go'],
    ] as const) {
      open();
      game.seconds(1);
      expect(game.text(button)).toBe('第41关解锁');
      game.tap(button);
      expect(game.Main.nowIndex).not.toBe(PAGE.store);
    }
  });

  it('tells when the highest level is reached', () => {
    const game = begin({ vip: { lv: 10, exp: encodeNum(500), giftGeted: [] } });
    game.Main.open('vipDetails');
    game.seconds(1);
    expect(game.text('need')).toBe('VIP等级已达到上限');
  });
});

describe('month cards', () => {
  it('pay once a day', () => {
    // In `yk`, index 0 is the ordinary card and index 1 the super card. `have` marks a running
    // card, `start` is its first moment in milliseconds, and `todyGet` marks that today's diamonds
    // were taken.
    const game = begin({ yk: { have: [0, 1], start: [0, NOON - DAY], todyGet: [0, 0] } });
    expect(hasMonthCardRedDot(true)).toBe(true);
    // The second tap must add nothing: 500 diamonds, not 1000.
    for (let taps = 0; taps < 2; taps++) monthCardOffer(1).tapped();
    expect([game.diamonds(), monthCardOffer(1).price, hasMonthCardRedDot(true)]).toEqual([500, '已领取', false]);
    useNow(() => NOON + DAY);
    // Lets the game tick on the new day before the card is tapped again.
    game.seconds(1);
    monthCardOffer(1).tapped();
    expect(game.diamonds()).toBe(1000);
  });

  it('run again after a clock was ahead', () => {
    const game = begin({
      yk: { have: [1, 0], start: [NOON - DAY, 0], todyGet: [0, 0] },
      bag: { items: [{ id: 1014, num: encodeNum(1) }], boxs: [], activity: [], equips: [] },
    });
    const { yk } = game.PlayerInfo.userData;
    const at = (time: number) => {
      useNow(() => time);
      // Slightly more than a second, so that a check made once a second surely falls into it.
      game.seconds(1.1);
      return [yk.have[0], game.held(1014), game.Global.yk0];
    };
    // The card started a day before noon, so 40 days later it is 41 days old and has run out, and
    // its item 1014 is gone too. Once the clock is back, the same `start` makes it valid again and
    // the item returns.
    expect(at(NOON + 40 * DAY)).toEqual([0, 0, false]);
    expect(at(NOON + 3000)).toEqual([1, 1, true]);
    // The player buys the card again before the next tick has reactivated it.
    yk.have[0] = 0;
    game.Store!.order('monthCard', 30);
    // Buying extends from the old end instead of from now: the start NOON - 1 day moves by 30 days
    // to NOON + 29 days. The card then ends at NOON + 59 days, which is why it has expired at NOON
    // + 60 days.
    expect([yk.have[0], yk.start[0]]).toEqual([1, NOON + 29 * DAY]);
    expect(at(NOON + 60 * DAY)).toEqual([0, 0, false]);
  });

  it.each([
    [2.5, '剩余2小时'],
    [0.7, '即将到期'],
    [24.5, '剩余1天'],
    [29 * 24 + 5.5, '剩余29天5小时'],
  ])('%d hours before its end, a card shows %s', (hours, text) => {
    // A card runs for 30 days, so this start puts its end `hours` after noon. The note rounds
    // down: 2.5 hours show as 2, and 24.5 hours as one day without a zero for the hours.
    begin({ yk: { have: [1, 0], start: [NOON - 30 * DAY + hours * HOUR, 0], todyGet: [0, 0] } });
    expect(monthCardOffer(0).note).toBe(text);
  });

  it('run a month longer when they are bought again', () => {
    const game = begin();
    // The few seconds that have passed turn 30 days into 29 days and 23 hours. The second purchase
    // adds 30 full days to the rest, giving 59 days and 23 hours.
    for (const text of ['剩余29天23小时', '剩余59天23小时']) {
      game.Store!.order('monthCard', 30);
      game.seconds(2);
      expect(monthCardOffer(0).note).toBe(text);
    }
  });

  it('are sold to players who have none', () => {
    const game = begin();
    // Tapping a card that the player lacks buys it. Its price then turns into the daily claim,
    // while the other card keeps its price in money.
    monthCardOffer(0).tapped();
    game.seconds(1);
    expect([monthCardOffer(0).price, monthCardOffer(1).price]).toEqual(['领取100钻石', '118元']);
  });
});

describe('gift packs', () => {
  it('are on sale in their feature for a limited time, and can be bought once', () => {
    // A first game is started only to borrow a complete default `pet` record, in which two fields
    // are then changed.
    const pet = { ...begin().PlayerInfo.userData.pet, id: 0, todyBread: true };
    const game = begin({ pet, petbuyTime: NOON + 62_000 });
    game.Main.open('petWindow');
    game.seconds(1);
    expect(game.find('gift').active).toBe(true);
    game.tap('gift');
    game.tap('buyBtn', 3);
    expect([game.held(1012), game.held(1009), game.held(1018)]).toEqual([6, 5, 66]);
    expect(game.game.giftPack).toBeUndefined();
    expect(game.find('gift').active).toBe(false);
  });

  it('with tickets lead to the draws for tickets if they are bought in the lucky house', () => {
    const game = begin({ zhanbubuyTime: NOON + 62_000 });
    game.Main.open('zhanbu');
    game.seconds(1);
    const tabs = game.game.zhanbu!.find('tabs') as Tabs;
    game.tap('offerBtn');
    game.tap('buyBtn', 3);
    // Read before `choose(0)` below changes the tab. The purchase must have switched to tab 1, but
    // a window opened later starts at tab 0 again.
    const bought = [game.held(1021), tabs.chosen];
    tabs.choose(0);
    game.game.zhanbu!.close();
    game.seconds(1);
    game.Main.open('zhanbu', 'chengPao');
    game.seconds(1);
    expect([...bought, (game.game.zhanbu!.find('tabs') as Tabs).chosen]).toEqual([100, 1, 0]);
  });

  it('end at the announced time, even if they are offered again meanwhile', () => {
    begin();
    offerPack('losePack');
    useNow(() => NOON + 20 * HOUR);
    // If this second offer restarted a pack of 24 hours, 19 of them would be left at hour 25.
    offerPack('losePack');
    useNow(() => NOON + 25 * HOUR);
    expect(packSecondsLeft('losePack')).toBe(0);
  });

  it('are offered after the first defeat, for a day', () => {
    const game = begin({ firstDie: 1, dieTipClosed: 0 });
    const button = game.find('packBtn');
    expect(button.active).toBe(false);
    // Closing the defeat window opens the pack the first time only. The button to it stays in both
    // cases, until the day is over.
    for (const isOffered of [true, false]) {
      game.Main.open('dieTip');
      game.seconds(1);
      game.game.dieTip!.close();
      game.seconds(1);
      expect(game.game.giftPack !== undefined).toBe(isOffered);
      game.game.giftPack?.close();
      game.seconds(1);
    }
    expect(button.active).toBe(true);
    useNow(() => NOON + DAY + HOUR);
    game.seconds(1);
    expect(button.active).toBe(false);
  });

  // The pack ends 62 seconds after noon and `begin` uses up two, so 60 are left. Where the pack
  // isn't offered, the result is 0 although the save still holds that end time.
  it.each<[string, Partial<UserData>, Partial<Settings>, number]>([
    ['who have none of its goods', {}, SELLS, 60],
    ['who have a month card', { yk: { have: [1, 0], start: [NOON, 0], todyGet: [0, 0] } }, SELLS, 0],
    ['who can buy nothing', {}, { payGame: true, cantPay: true }, 0],
    ['who watch videos instead of paying', {}, { payGame: false, cantPay: false }, 0],
  ])('the battle pass has one for those %s', (_, user, settings, left) => {
    begin({ zhanlingbuyTime: NOON + 62_000, ...user }, settings);
    expect(packSecondsLeft('passPack')).toBe(left);
  });

  it('for matches are offered once, even if the player opens the lobby several times before the first match', () => {
    const game = begin({ pvpData: { guide: 1 } as UserData['pvpData'] });
    const visit = () => {
      game.Main.open('pvpWindow');
      game.seconds(1);
      game.game.pvpWindow!.close();
      game.seconds(1);
      return packSecondsLeft('matchPack') > 0;
    };
    expect(visit()).toBe(true);
    // This is one o'clock on the next day: the pack has ended, and neither the new date nor
    // another visit brings it back.
    useNow(() => NOON + 13 * HOUR);
    expect(visit()).toBe(false);
  });

  it('for towers are offered when the player opens the tower tab', () => {
    const game = begin({ stage: 400, bestStage: 400 });
    game.Main.open('changePao');
    game.seconds(2);
    expect(packSecondsLeft('towerPack')).toBe(0);
    (game.find('changePaoUiNode').find('tabs') as Tabs).choose(2);
    game.seconds(1);
    // The lower bound leaves room for the seconds that pass between the offer and the check.
    expect(packSecondsLeft('towerPack')).toBeGreaterThan(3500);
    expect([game.find('towerPack').live, game.find('reforgePack').live]).toEqual([true, false]);
  });
});
