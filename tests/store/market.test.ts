/*
 * Visits the store as a player would and checks which page opens, what is on sale and what a
 * purchase grants. The helper begin starts a game at a given stage and adds shortcuts to it: enter
 * and leave turn the pages, buy presses the button of a card found by its title, and take claims
 * the goods. The goods are already granted by buy, so tests can look at the records before or
 * after take. Visible cards are collected anew for each purchase, since the page may have changed.
 */
import { describe, expect, it } from 'vitest';
import { getStoreMoneyBaseNum } from '../../src/core/economy.ts';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import { NumMath } from '../../src/core/numMath.ts';
import type { UserData } from '../../src/core/records.ts';
import { PAGE } from '../../src/data/pages.ts';
import { Label } from '../../src/engine/label.ts';
import type { Node } from '../../src/engine/node.ts';
import { findChannel } from '../../src/host/channel.ts';
import type { Settings } from '../../src/settings.ts';
import { OfferCard } from '../../src/store/offerCard.ts';
import type { Tabs } from '../../src/ui/tabs.ts';
import { startGame } from '../startGame.ts';

const PAYING = { payGame: true, cantPay: false };

/**
 * Yields a node before its children, so the cards come in the order of the tree.
 */
function* nodesIn(node: Node): Generator<Node> {
  yield node;
  for (const child of node.children) yield* nodesIn(child);
}

/** Starts the game on the battle page, with a player who has reached this stage. */
function begin(
  stage: number,
  user: Partial<UserData> = {},
  settings: Partial<Settings> = {},
  storage?: Map<string, string>,
) {
  // The records count completed stages, so a player at stage 41 has 40. With a storage, the save
  // must stay empty, otherwise it would replace the user record of the earlier game.
  const save = storage ? {} : { userData: { stage: stage - 1, bestStage: stage - 1, ...user } };
  const world = startGame({ save, settings, ...(storage && { storage }) });
  world.seconds(2);
  const { userData } = world.PlayerInfo;
  const turn = (page: 2 | 4) => {
    world.bottom.btnEvent(undefined, page);
    world.seconds(1);
  };
  const page = () => world.Main.node.find('storePage')!;
  /** Returns all visible cards by their titles. */
  const offers = () => {
    const cards = [...nodesIn(page())].filter((node): node is OfferCard => node instanceof OfferCard && node.live);
    // The title is the first label among the direct children. If two cards had the same title, the
    // map would keep the later one.
    const titleOf = (card: OfferCard) => card.children.find((part): part is Label => part instanceof Label)!.text;
    return new Map(cards.map((card) => [titleOf(card), card]));
  };
  return Object.assign(world, {
    userData,
    node: (name: string) => world.Main.node.find(name)!,
    offers,
    enter: () => turn(PAGE.store),
    leave: () => turn(PAGE.battle),
    tab: () => (page().find('tabs') as Tabs | undefined)?.chosen,
    buy(title: string) {
      // Presses the button directly, so it does not matter where the card has been scrolled to.
      // Unlike a tap, this skips the check that changed records are marked for saving.
      offers().get(title)!.button.tapped();
      world.seconds(1);
    },
    take() {
      world.tap(world.Main.node.find('getMoney')!.find('getBtn')!);
      world.seconds(1);
    },
    diamonds: () => decodeNum(userData.diamond),
    points: () => world.held(1023),
  });
}

describe('the store', () => {
  it('opens at stage 41, with the page that the player most likely wants to see', () => {
    // One stage too early, entering shows no tabs at all.
    const { enter, leave, tab, userData, Store } = begin(40);
    enter();
    expect(tab()).toBeUndefined();
    leave();
    const opens = (stage: number) => {
      // Changes the record of the running game, so one game covers all three stages. For 100 it
      // becomes 99, and the store then opens with the first tab.
      userData.bestStage = stage - 1;
      enter();
      const chosen = tab();
      leave();
      return chosen;
    };
    expect([41, 99, 100].map(opens)).toEqual([1, 1, 0]);

    Store!.show('skins');
    expect(tab()).toBe(3);
    Store!.show('welfare');
    expect(tab()).toBe(2);
  });

  it('is open to all players on channels that allow it', () => {
    const { enter, tab, host } = begin(2);
    // The channel is set after the start. The player is at stage 2, far below the usual 41, so
    // only the channel can open the store.
    findChannel({ ...host, name: 'qq' });
    enter();
    expect(tab()).toBe(1);
  });

  it.each([
    ['0', true],
    ['IOSXIAO7', false],
  ])('sells the smallest pack on channel %s: %s', (channel, sells) => {
    const { Store, offers, frames } = begin(60, {}, { ...PAYING, channel });
    Store!.show('market');
    frames(1);
    // Includes the character that follows the number in the title, because 10 alone would also
    // match 100 diamonds.
    expect([...offers().keys()].some((title) => title.startsWith('10<'))).toBe(sells);
  });

  it('is introduced to players who have just unlocked it', () => {
    const { Main, Guide, node, seconds, tap, tab } = begin(41);
    Main.open('unlock', 41);
    seconds(3);
    tap(node('unlock').find('close')!);
    seconds(3);
    expect(Guide!.node.active).toBe(true);
    tap(node('store'));
    seconds(1);
    expect([Guide!.node.active, tab()]).toEqual([false, 1]);
  });

  it('forgets the requested page if the player could not go to the store', () => {
    const { bottom, enter, tab, seconds, Store, game } = begin(41);
    // While the player is editing, the request for the skins fails. The next visit has to open tab
    // 1 and not tab 3, which belongs to the skins.
    game.editing = true;
    Store!.show('skins');
    game.editing = false;
    seconds(1);
    expect(bottom.nowPage).toBe(PAGE.battle);
    enter();
    expect(tab()).toBe(1);
  });

  it('scrolls to the match experience if that is requested', () => {
    const { Store, offers, seconds } = begin(260, {}, PAYING);
    const height = (asked?: 'exps') => {
      Store!.show('market', asked);
      seconds(1);
      return offers().get('对战经验x200')!.toWorld().y;
    };
    // The same card is measured twice. Without a request it lies far down, and with it the page
    // scrolls until the card is in the upper part.
    expect(height()).toBeLessThan(-300);
    expect(height('exps')).toBeGreaterThan(100);
  });

  // The columns are the settings, the titles that must be on sale and the tab that opens first.
  // Titles from the full list that are not named must be absent, while the gold for diamonds is
  // there in all three cases.
  it.each([
    ['for videos', {}, ['100钻石', '2活动积分'], 1],
    ['for money', PAYING, ['45积分', '10<'], 2],
    ['for neither', { payGame: true, cantPay: true }, [], 1],
  ])('sells %s', (_, settings, more, first) => {
    const { enter, offers, tab, frames, Store } = begin(60, {}, settings);
    enter();
    expect(tab()).toBe(first);
    Store!.show('market');
    frames(1);
    const titles = [...offers().keys()];
    const gone = ['100钻石', '2活动积分', '45积分', '10<'].filter((title) => !more.includes(title));
    const has = (title: string) => titles.some((shown) => shown.startsWith(title));
    expect([more.every(has), gone.some(has), has('x5000')]).toEqual([true, false, true]);
  });
});

describe('for diamonds', () => {
  it.each([
    [20, 10, 200],
    [100, 60, 1000],
    [500, 360, 5000],
  ])('%i bring %i units of gold, or %i gems', (price, units, gems) => {
    // Enough for exactly two purchases: with a price of 20, the player goes from 40 to 20 to 0.
    // The third purchase must then change nothing.
    const { enter, buy, take, diamonds, userData } = begin(60, { diamond: encodeNum(2 * price) });
    enter();
    const amount = NumMath.multi(getStoreMoneyBaseNum(), units);
    // Calculated before the purchase, because buying changes the money. The numbers are compared
    // as texts, in the form that the store shows.
    const goal = NumMath.numToString(NumMath.add(userData.money, amount));
    buy(`x${NumMath.numToString(amount)}`);
    // The goods are granted before the player claims them.
    expect([diamonds(), NumMath.numToString(userData.money)]).toEqual([price, goal]);
    take();
    buy(`x${gems}`);
    take();
    expect([diamonds(), decodeNum(userData.gem), NumMath.numToString(userData.money)]).toEqual([0, gems, goal]);
    buy(`x${gems}`);
    expect([diamonds(), decodeNum(userData.gem)]).toEqual([0, gems]);
  });
});

describe('for videos', () => {
  it('gives diamonds a limited number of times a day, and once more the next day if all were taken', () => {
    // One video is left for today. A cancelled one does not use it up. After the successful one
    // none is left, and the daily maximum rises from 5 to 6.
    const { enter, buy, take, diamonds, userData, host, tips } = begin(60, { diamond: encodeNum(0), adDiamondTime: 1 });
    enter();
    host.video = 'cancel';
    buy('100钻石');
    expect([userData.adDiamondTime, userData.adDiamondMaxTime]).toEqual([1, 5]);
    host.video = 'success';
    buy('100钻石');
    take();
    expect([diamonds(), userData.adDiamondTime, userData.adDiamondMaxTime]).toEqual([100, 0, 6]);
    buy('100钻石');
    expect([diamonds(), tips.at(-1)]).toEqual([100, '今日次数已用完']);
  });

  it('grants the diamonds even if the player leaves before claiming them', () => {
    const { enter, buy, storage } = begin(60, { diamond: encodeNum(0) });
    enter();
    buy('100钻石');
    // The goods were not claimed before this second game starts from the same storage. The
    // diamonds are there, and 4 of 5 videos are left.
    const later = begin(60, {}, {}, storage);
    expect([later.diamonds(), later.userData.adDiamondTime]).toEqual([100, 4]);
  });

  it('gives points five times a day', () => {
    const { enter, buy, take, points, userData } = begin(60);
    enter();
    // Five videos bring 2 points each. The sixth purchase is not followed by a claim and leaves
    // the sum at 10.
    for (let i = 0; i < 5; i++) {
      buy('2活动积分');
      take();
    }
    buy('2活动积分');
    expect([points(), userData.adJifenTime]).toEqual([10, 0]);
  });
});
