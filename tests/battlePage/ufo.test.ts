import { describe, expect, it } from 'vitest';
import { ufoGain } from '../../src/battlePage/ufo/ufoRules.ts';
import type { UfoView } from '../../src/battlePage/ufo/ufoView.ts';
import { useRandom } from '../../src/core/chance.ts';
import { decodeNum } from '../../src/core/encoding.ts';
import type { UserData } from '../../src/core/records.ts';
import { startGame } from '../startGame.ts';

function begin(userData: Partial<UserData> = {}) {
  const world = startGame({
    save: { userData: { stage: 90, bestStage: 90, ...userData }, boxData: { haveBoxType1: [] } },
    // All random numbers are in the middle of their range, so UFOs bring diamonds.
    random: () => 0.5,
  });
  world.seconds(1.5);
  world.Global.ufoTime = 20;
  const { PlayerInfo, game } = world;
  return Object.assign(world, {
    user: PlayerInfo.userData,
    ufo: () => game.node.find('ufo') as UfoView | undefined,
    diamonds: () => decodeNum(PlayerInfo.userData.diamond),
  });
}

describe('the UFO', () => {
  it('crosses the field at regular intervals; a tap catches it, and missing it costs nothing', () => {
    const world = begin();
    world.seconds(17);
    expect(world.ufo()).toBeUndefined();
    world.seconds(3);
    expect(world.ufo()).toBeDefined();
    world.seconds(5);
    expect([world.ufo(), world.user.todyUfo]).toEqual([undefined, 60]);
    world.seconds(17);
    world.tap(world.ufo()!);
    world.tap(world.ufo()!);
    world.seconds(1);
    expect([world.ufo(), world.user.todyUfo, world.diamonds()]).toEqual([undefined, 59, 50]);
    expect(world.game.getGiftItem?.active).toBe(true);
  });

  it('only comes while nothing covers the battle page', () => {
    const world = begin();
    world.bottom.btnEvent(undefined, 4);
    world.seconds(25);
    world.bottom.btnEvent(undefined, 2);
    world.Main.open('questNode');
    world.seconds(2);
    expect(world.ufo()).toBeUndefined();
    world.game.questNode!.close();
    world.seconds(1);
    expect(world.ufo()).toBeDefined();
  });

  it('first comes right after it is unlocked', () => {
    const world = begin({ bestStage: 79 });
    world.seconds(30);
    expect(world.ufo()).toBeUndefined();
    world.user.bestStage = 80;
    world.seconds(2);
    expect(world.ufo()).toBeDefined();
  });

  it('is caught automatically with the super month card, up to the daily limit', () => {
    const start = new Date(2026, 5, 1).getTime();
    const world = begin({ todyUfo: 2, yk: { have: [0, 1], start: [0, start], todyGet: [0, 0] } });
    world.seconds(70);
    expect([world.ufo(), world.user.todyUfo, world.diamonds()]).toEqual([undefined, 0, 100]);
    expect(world.Main.covered).toBe(false);
  });

  it.each([
    ['gold', 0, {}, 0, 12],
    ['diamond', 0.5, {}, 30, 65],
    ['diamond', 0.5, { isMonday: true }, 0, 100],
    ['gem', 0.9, {}, 300, 2000],
    ['gem', 0.9, { payGame: true }, 30, 1300],
  ])('brings %s (%d, %o, rune %i)', (kind, draw, global, rune, num) => {
    const { Global, user } = begin();
    Object.assign(Global, global);
    user.vip.lv = 7;
    Global.stoneBuff.ufoTime = rune;
    useRandom(() => draw);
    const gain = ufoGain();
    const unit = Global.getStoreMoneyBaseNum();
    expect(gain).toEqual({ kind, num: kind === 'gold' ? { ...unit, value: unit.value * num } : num });
  });
});
