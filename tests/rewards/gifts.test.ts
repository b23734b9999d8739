import { describe, expect, it, vi } from 'vitest';
import type { WindowName } from '../../src/contracts/windows.ts';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import type { Gain } from '../../src/core/gains.ts';
import { NumMath } from '../../src/core/numMath.ts';
import type { UserData } from '../../src/core/records.ts';
import type { Node } from '../../src/engine/node.ts';
import type { Settings } from '../../src/settings.ts';
import { Button } from '../../src/ui/button.ts';
import type { RewardCell } from '../../src/ui/rewardCell.ts';
import { buttonsIn } from '../buttonsIn.ts';
import { startGame } from '../startGame.ts';

interface Start {
  user?: Partial<UserData>;
  light?: number;
  settings?: Partial<Settings>;
  crazy?: 0 | 1 | 2;
  random?: number;
  storage?: Map<string, string>;
}

function start({ user, light = 1, settings, crazy = 0, random, storage }: Start = {}) {
  const boxData = { haveBoxType1: Array.from({ length: light }, () => ({ lv: 1 })), haveBoxType2: [] };
  const userData = {
    stage: 10,
    bestStage: 10,
    diamond: encodeNum(0),
    dieTipClosed: undefined,
    ...user,
  };
  const world = startGame({
    ...(storage ? { storage } : { save: { userData, boxData } }),
    settings,
    ...(random !== undefined && { random: () => random }),
  });
  world.seconds(1.5);
  world.game.getCreazyType = () => crazy;
  world.AD.showRewardAd = (answer) => answer?.(1);
  const { PlayerInfo } = world;
  const part = (name: string) => world.Main.node.find(name) as (Node & { text: string }) | undefined;
  return {
    ...world,
    world,
    part,
    open(name: WindowName) {
      (world.Main.open as (name: WindowName) => void)(name);
      world.seconds(0.85);
    },
    press(name: string, seconds = 0.1) {
      world.tap(part(name)!);
      world.seconds(seconds);
    },
    owned: () => ({
      diamonds: decodeNum(PlayerInfo.userData.diamond),
      light: PlayerInfo.boxData.haveBoxType1.length,
      shadow: PlayerInfo.boxData.haveBoxType2.length,
    }),
    wavesPaused: () => world.monsters.pauseStage,
  };
}

describe('boss gift', () => {
  function beaten(options: Start = {}) {
    const game = start(options);
    game.world.monsters.delayWave('getBossGift');
    game.open('getBossGift');
    // The popup waits until the boss has fallen.
    game.world.seconds(0.9);
    return game;
  }

  it('can be claimed once, and the next wave starts while it flies', () => {
    const game = beaten();
    const { Global, PlayerInfo } = game.world;
    expect([game.owned(), game.wavesPaused()]).toEqual([{ diamonds: 0, light: 1, shadow: 0 }, true]);
    Global.moneyChange(PlayerInfo.userData.money);
    game.press('getBtn', 0);
    const gold = NumMath.multi(Global.getStoreMoneyBaseNum(), 0.2);
    expect(NumMath.numToString(PlayerInfo.userData.money)).toBe(NumMath.numToString(gold));
    game.world.seconds(0.1);
    expect([game.owned(), game.wavesPaused(), game.world.game.gifting]).toEqual([
      { diamonds: 4, light: 9, shadow: 0 },
      false,
      true,
    ]);
    game.world.seconds(4);
    expect([game.world.game.gifting, game.world.game.getBossGift]).toEqual([false, undefined]);
    expect(game.owned()).toEqual({ diamonds: 4, light: 9, shadow: 0 });
  });

  it('is tripled for a video, and is granted before the amounts count up', () => {
    const game = beaten({ user: { stage: 30, bestStage: 30 }, random: 0.7 });
    game.press('adBtn');
    game.press('getBtn');
    const tripled = { diamonds: 12, light: 1, shadow: 24 };
    expect([game.owned(), game.wavesPaused()]).toEqual([tripled, true]);
    game.world.seconds(5);
    expect([game.owned(), game.wavesPaused(), game.world.game.getBossGift]).toEqual([tripled, false, undefined]);
    // The plain gift is no longer owed to the player.
    expect(game.world.PlayerInfo.userData.owed!.flat().filter(({ kind }) => kind === 'cannon')).toEqual([]);
  });

  it('opens after the boss has fallen, and plays its sound when it is visible', () => {
    const { world } = start();
    world.Main.open('getBossGift');
    world.seconds(0.8);
    expect(world.game.getBossGift).toBeUndefined();
    world.seconds(0.2);
    expect([world.game.getBossGift?.active, world.audio.effects.prize]).toEqual([true, undefined]);
    world.seconds(0.2);
    expect(world.audio.effects.prize).toBe(1);
  });

  it('is offered at the next start if the player was on another page and then left the game', () => {
    const { world } = start({ user: { stage: 9, bestStage: 9 } });
    world.stageAct.stageUp();
    world.host.hide();
    const again = start({ storage: world.storage });
    again.world.seconds(1);
    expect(again.world.game.getBossGift).toBeDefined();
  });

  it('is granted together with everything else that is owed, even if a damaged save has invalid entries', () => {
    const owed: Gain[] = [199, 101, 0].map((id) => ({ kind: 'cannon', id, num: 1 }));
    const { world, owned } = start({ user: { owed: [...owed.map((gain) => [gain]), [{ kind: 'diamond', num: 5 }]] } });
    world.seconds(3);
    expect([owned(), world.PlayerInfo.userData.owed]).toEqual([{ diamonds: 5, light: 2, shadow: 0 }, []]);
  });

  it('is granted at the next start if the page is closed before it is claimed', () => {
    const { world } = beaten();
    const again = start({ storage: world.storage });
    again.world.seconds(3);
    expect(again.owned()).toEqual({ diamonds: 4, light: 9, shadow: 0 });
  });

  it.each([
    [72, 80, undefined],
    [75, 80, '合成室已满，部分无法获取!'],
    [80, 80, '合成室已满，炮台无法获取!'],
  ])('with %i cannons on the tab there are %i afterwards', (light, after, tip) => {
    const game = beaten({ light });
    game.press('getBtn', 4);
    expect([game.owned().light, game.owned().diamonds, game.tips[0]]).toEqual([after, 4, tip]);
    expect(game.world.game.getBossGift).toBeUndefined();
  });

  it('is already tripled in the crazy state', () => {
    const game = beaten({ crazy: 2 });
    expect(game.part('adGameBtns')!.active).toBe(false);
    game.press('getBtn');
    expect(game.owned()).toEqual({ diamonds: 12, light: 25, shadow: 0 });
  });

  it.each([
    [3, 4, ['VIP等级4以上才可领取']],
    [4, 12, []],
  ])('with VIP level %i the large button brings %i diamonds', (lv, diamonds, tips) => {
    const user = { vip: { lv, exp: encodeNum(0), giftGeted: [] } };
    const game = beaten({ user, settings: { payGame: true } });
    game.press('vipBtn', 5);
    expect(game.tips).toEqual(tips);
    if (lv < 4) game.press('getBtn');
    expect(game.owned().diamonds).toBe(diamonds);
  });

  it.each([
    [998, 2],
    [999, 3],
    [2999, 5],
    [5000, 5],
  ])('at stage index %i it brings cannons of level %i', (stage, level) => {
    const game = beaten({ user: { stage, bestStage: stage }, random: 0 });
    game.press('getBtn');
    expect(game.world.PlayerInfo.boxData.haveBoxType1.at(-1)).toMatchObject({ lv: level });
  });
});

describe('defeat tip', () => {
  /** Loses a battle and waits for the popup. Returns whether it has opened. */
  const lose = ({ world }: ReturnType<typeof start>) => {
    world.game.showDieRed();
    world.seconds(3.2);
    return world.game.dieTip !== undefined;
  };

  it('opens after a defeat, but not after every defeat', () => {
    const game = start({ random: 0.9 });
    const opened = vi.spyOn(game.world.Main, 'open');
    const times = () => opened.mock.calls.filter(([name]) => name === 'dieTip').length;
    expect(lose(game)).toBe(true);
    game.press('close', 1);
    expect([lose(game), times()]).toEqual([false, 1]);
    game.world.seconds(300);
    lose(game);
    expect(times()).toBe(2);
  });

  it('never opens again once the player has turned it off', () => {
    // Old test builds saved `true` instead of a time.
    const game = start({ user: { id: 1234, dieTipClosed: true }, settings: { test: true }, random: 0.9 });
    expect(lose(game)).toBe(true);
    game.press('todayNoTip', 1);
    expect(game.world.game.dieTip).toBeUndefined();
    expect(lose(start({ storage: game.world.storage, settings: { test: true } }))).toBe(false);
  });

  it.each([
    [6, 1],
    [16, 2],
    [21, 4],
    [76, 7],
  ])('at stage %i shows the %i ways to grow stronger that are unlocked', (stage, count) => {
    const game = start({ user: { stage: stage - 1, bestStage: stage - 1 }, random: 0 });
    lose(game);
    const all = (node: Node): Node[] => [node, ...node.children.flatMap(all)];
    const buttons = all(game.world.game.dieTip!).filter((node) => node instanceof Button && node.text === '前往');
    expect(buttons).toHaveLength(count);
    game.world.tap(buttons[0]);
    game.world.seconds(1);
    // The first button opens automatic merging or, while that is locked, points to the build button.
    const { dieTip, getHelpfullGift, autoCompose } = game.world.game;
    const { node } = game.world.Guide!;
    expect([dieTip, getHelpfullGift, autoCompose !== undefined, node.active]).toEqual([
      undefined,
      undefined,
      stage > 10,
      stage <= 10,
    ]);
  });

  it('the advice to draw cannons leads to the page of the store that offers draws', () => {
    const { world } = start({ user: { stage: 110, bestStage: 110 } });
    world.Main.open('dieTip');
    world.seconds(2);
    const drawCannons = buttonsIn(world.game.dieTip!).filter(({ text }) => text === '前往')[2];
    world.tap(drawCannons);
    world.seconds(1);
    expect(world.Main.node.find('storePage')!.find('welfarePage')?.live).toBe(true);
  });

  it('the first defeat puts a gift pack on offer, once', () => {
    const game = start({ user: { firstDie: 1 }, settings: { payGame: true, cantPay: false } });
    lose(game);
    const { firstDie, losebuyTime } = game.world.PlayerInfo.userData;
    expect([firstDie, losebuyTime! > 86_400_000]).toEqual([undefined, true]);
  });
});

describe('help gift', () => {
  it.each([
    [{ helpFullTime: 5 }, 'close', true],
    [{ helpFullTime: 5, doubleDamageTime: 900 }, 'close', false],
    [{ doubleDamageTime: 900 }, 'close', true],
    [{}, 'todayNoTip', true],
  ])('after a defeat with %j, a tap on %s opens it: %s', (user, button, opens) => {
    const game = start({ user, random: 0.3 });
    game.open('dieTip');
    game.world.seconds(0.7);
    game.press(button, 1);
    expect(game.world.game.getHelpfullGift !== undefined).toBe(opens);
  });

  it.each([
    [19, 0, 12, 2],
    [54, 0, 16, 3],
    [100, 900, 24, 3],
    [200, 900, 24, 4],
  ])(
    'at stage index %i with double damage for %i s: %i cannons of level %i',
    (bestStage, doubleDamageTime, count, level) => {
      const game = start({ user: { stage: bestStage, bestStage, doubleDamageTime }, random: 0.1 });
      const { boxData, userData } = game.world.PlayerInfo;
      userData.maxComposeNum = 80;
      game.open('getHelpfullGift');
      game.press('adBtn');
      expect([boxData.haveBoxType1.length, boxData.haveBoxType1.at(-1)!.lv]).toEqual([1 + count, level]);
      expect(userData.helpFullTime).toBe(600);
    },
  );

  it.each([
    [12, 1, '11', 12, '合成室已满，部分无法获取!'],
    [13, 1, '12', 13, undefined],
    [80, 75, '5', 80, '合成室已满，部分无法获取!'],
  ])(
    'grants what fits on a tab of %i with %i cannons, and shows that number before the video',
    (tabLimit, light, shown, after, tip) => {
      const game = start({ light, random: 0.1 });
      game.world.PlayerInfo.userData.maxComposeNum = tabLimit;
      game.open('getHelpfullGift');
      const { amount } = game.part('help') as unknown as RewardCell;
      expect(amount.text).toBe(shown);
      game.press('adBtn', 4);
      expect([game.owned().light, game.tips[0], game.world.game.getHelpfullGift]).toEqual([after, tip, undefined]);
    },
  );

  it('does not open if there is no room for a cannon', () => {
    const game = start({ light: 14, random: 0.1 });
    game.world.PlayerInfo.userData.maxComposeNum = 12;
    game.world.Main.open('getHelpfullGift');
    game.world.seconds(1);
    expect(game.world.game.getHelpfullGift).toBeUndefined();
  });

  it('is half an hour of double damage once that is unlocked', () => {
    const game = start({ user: { stage: 55, bestStage: 55 } });
    game.open('getHelpfullGift');
    game.press('adBtn', 3);
    const { runs, PlayerInfo } = game.world;
    expect(runs.doubleDamage.left).toBeGreaterThan(1790);
    expect([PlayerInfo.userData.helpFullTime, game.owned().light, game.tips]).toEqual([0, 1, ['双倍伤害已开启']]);
    expect(game.world.game.getHelpfullGift).toBeUndefined();
  });
});

it('prizes appear one by one, the rarest last; a tap shows all of them, but does not claim them', () => {
  const { Main, game, frames, tap, seconds } = startGame();
  seconds(1.5);
  const num = 1;
  const gains: Gain[] = [
    { kind: 'cannon', id: 113, num },
    ...Array.from({ length: 8 }, () => ({ kind: 'gem', num: 7 }) as const),
    { kind: 'gold', units: 1 },
  ];
  Main.open('getGiftItem', gains, {});
  frames(45);
  const list = game.getGiftItem!;
  const cells = list.find('rewards')!.children as RewardCell[];
  const visible = () => cells.filter(({ opacity }) => opacity === 255).length;
  expect(visible()).toBeGreaterThan(0);
  expect(visible()).toBeLessThan(10);
  tap(list.find('getBtn')!);
  expect([visible(), list.busy, list.find('getBtn')!.live]).toEqual([10, false, true]);
  expect([cells[8], cells[9]].map(({ amount }) => amount.text)).toEqual(['7', '1']);
  tap(list.find('getBtn')!);
  seconds(1);
  expect(game.getGiftItem).toBeUndefined();
});
