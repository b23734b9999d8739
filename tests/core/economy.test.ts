import { beforeEach, describe, expect, it } from 'vitest';
import type { MonstersApi } from '../../src/contracts/battlePage.ts';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import { encodeGold } from '../../src/core/gold.ts';
import { NumMath } from '../../src/core/numMath.ts';
import { Global, PlayerInfo, publish } from '../../src/singletons.ts';
import { newWorld } from './world.ts';

beforeEach(() => void newWorld());

describe('gold', () => {
  it('changes start from the encoded text, not from the decoded copy', () => {
    const { userData } = PlayerInfo;
    userData.monT = encodeGold({ value: 3, unit: 1 });
    userData.money = { value: 999, unit: 9 };
    Global.moneyChange({ value: 2, unit: 1 }, true);
    expect(userData.money).toEqual({ value: 5, unit: 1 });
    expect(userData.monT).toBe(encodeGold({ value: 5, unit: 1 }));
  });

  it.each([
    ['more than there is', { value: 5, unit: 2 }],
    ['exactly what there is', { value: 3, unit: 2 }],
  ])('is exactly 0 after spending %s', (_, price) => {
    PlayerInfo.userData.monT = encodeGold({ value: 3, unit: 2 });
    Global.moneyChange(price);
    expect(PlayerInfo.userData.money).toEqual({ value: 0, unit: 0 });
  });

  it('changes start from the decoded copy if the text is damaged', () => {
    PlayerInfo.userData.money = { value: 700, unit: 0 };
    PlayerInfo.userData.monT = '?';
    Global.moneyChange(50, true);
    expect(PlayerInfo.userData.money.value).toBe(750);
  });
});

it('only spent diamonds count for the ranking', () => {
  const { userData } = PlayerInfo;
  userData.diamond = encodeNum(100);
  Global.diamondChange(-40);
  Global.diamondChange(15);
  expect(decodeNum(userData.diamond)).toBe(75);
  expect(decodeNum(userData.activity.useUP[1])).toBe(40);
  Global.diamondChange(-20, 120);
  expect(decodeNum(userData.diamond)).toBe(100);
});

describe('the gold unit', () => {
  const unitAt = (stage: number) => {
    PlayerInfo.userData.stage = stage;
    return Global.getStoreMoneyBaseNum();
  };

  it.each([
    [0, 280],
    [1, 361],
    [9, 1060],
  ])('of stage %i is %i', (stage, gold) => expect(unitAt(stage)).toEqual({ value: gold, unit: 0 }));

  it('keeps growing beyond the range of a double', () => {
    for (const stage of [30000, 30001, 60001, 90000]) {
      expect(NumMath.divideForPer(unitAt(stage), unitAt(stage + 1))).toBeCloseTo(1 / 1.016, 6);
    }
  });

  it('is divided among the monsters of a wave', () => {
    publish('monsters', { monsterCount: 20 } as MonstersApi);
    Global.stoneBuff.goldDrop = 0.5;
    expect(Global.getKillMoney().value).toBeCloseTo((280 * 0.05 * 1.5) / 20);
    publish('monsters', { monsterCount: 0 } as MonstersApi);
    expect(Global.getKillMoney().value).toBeCloseTo(280 * 0.05 * 1.5);
  });
});
