import { describe, expect, test } from 'vitest';
import { decodeTagNum, encodeNum, encodeTagNum, ONE, ZERO } from '../../src/core/encoding.ts';
import { encodeGold } from '../../src/core/gold.ts';
import type { Records } from '../../src/core/records.ts';
import { changeSettings } from '../../src/settings.ts';
import { loadData } from '../../src/shell/loadData.ts';
import { type MigrationContext, migrate } from '../../src/shell/migrate/index.ts';
import { memoryStore, storedTexts } from '../core/memoryStore.ts';
import { startGame } from '../startGame.ts';

const NOW = new Date(2024, 4, 17, 15).getTime();
const CONTEXT: MigrationContext = { now: NOW, payGame: false, test: false };
const PAY: MigrationContext = { ...CONTEXT, payGame: true };
const SAVED = ['userData', 'researchData', 'stoneData', 'boxData', 'questData', 'gameSet', 'timeData'] as const;

type Save = Record<string, unknown>;

function start(texts: Parameters<typeof memoryStore>[0], context = CONTEXT) {
  const store = memoryStore(texts);
  loadData(store.info);
  migrate(store.info, context);
  store.info.startSaving();
  store.tick();
  return store;
}

const snapshot = (info: Records) => structuredClone(Object.fromEntries(SAVED.map((key) => [key, info[key]])));

/** Loads a save and checks that a second migration and a second start change nothing. */
function load(save: Save, context = CONTEXT): Records {
  const { info, storage, tick } = start(storedTexts(save), context);
  const once = snapshot(info);
  migrate(info, { ...context, now: NOW + 1e9 });
  expect(snapshot(info)).toEqual(once);
  tick(() => {
    for (const key of SAVED) info.saveUserData(key);
  });
  expect(snapshot(start(storage, { ...context, now: NOW + 1e9 }).info)).toEqual(once);
  return info;
}

test('a new player starts with the default records', () => {
  const { info, storage } = start([]);
  expect(info.userData).toMatchObject({ firstGame: true, stageM: [ZERO, ZERO], NV: 5100, xinwuBase: 100 });
  expect(info.userData.monT).toBe(encodeGold({ value: 0, unit: 0 }));
  expect(info.researchData.research4).toEqual(Array(11).fill(ZERO));
  expect(info.boxData).toMatchObject({ mapBox: [], haveBoxType1: [{ lv: 1 }] });
  expect([...storage.keys()]).toEqual(['owner', 'version']);
  load({});
  load({}, PAY);
});

const played = { firstGame: false };

interface OldForm {
  old: Save;
  today: Save;
  context?: MigrationContext;
}

const OLD_FORMS: Record<string, OldForm> = {
  'plain stages: the game continues at most one stage below the best one': {
    old: { userData: { ...played, stage: 10, bestStage: 20 } },
    today: { userData: { stage: 19, bestStage: 20, stageM: [encodeNum(19), encodeNum(20)] } },
  },
  'encoded stages take precedence': {
    old: { userData: { ...played, stage: 3, bestStage: 900, stageM: [encodeNum(44), encodeNum(45)] } },
    today: { userData: { stage: 44, bestStage: 45, rankMoneyTime: NOW - 8 * 3_600_000 } },
  },
  'gold without its encoded text': {
    old: { userData: { ...played, money: { value: 1.5, unit: 2 } } },
    today: { userData: { money: { value: 1.5, unit: 2 }, monT: encodeGold({ value: 1.5, unit: 2 }) } },
  },
  'zero gold that kept its unit': {
    old: { userData: { ...played, money: { value: 9, unit: 2 }, monT: encodeGold({ value: 0, unit: 2 }) } },
    today: { userData: { money: { value: 0, unit: 0 }, monT: encodeGold({ value: 0, unit: 0 }) } },
  },
  'plain counters': {
    old: {
      userData: {
        ...played,
        diamond: 120,
        gem: 7,
        questBuff: 0.2,
        achievement: { ad: 3, diamond: 500, sign: 2, onLine: 7200, add: 150 },
        achievementLv: { ad: 1, diamond: 2, sign: 1, onLine: 1, add: 1 },
      },
    },
    today: {
      userData: {
        diamond: encodeNum(120),
        gem: encodeNum(7),
        questBuff: encodeNum(0.2),
        achievement: {
          ad: encodeNum(3),
          diamond: encodeNum(500),
          sign: encodeNum(2),
          onLine: 7200,
          add: encodeNum(150),
        },
        achievementLv: { ad: ONE, diamond: encodeNum(2), sign: ONE, onLine: ONE, add: ONE },
        onlineTime: 7200,
      },
    },
  },
  'infinite numbers': {
    old: { userData: { ...played, diamond: encodeNum(Number.POSITIVE_INFINITY), gem: encodeNum(3) } },
    today: { userData: { diamond: ZERO, gem: encodeNum(3) } },
  },
  'merges that were not counted yet': {
    old: { userData: { ...played, achievement: { ad: ONE, diamond: ZERO, sign: ZERO, onLine: 0 } } },
    today: { userData: { achievement: { ad: ONE, add: ZERO }, achievementLv: { add: ZERO } } },
  },
  'plain research levels and nine technologies': {
    old: {
      researchData: {
        research1: [{ id: 101, lv: 12, skill: 1 }],
        research2: [{ id: 201, lv: encodeNum(3) }],
        research4: [1, 2, 3, 4, 5, 6, 7, 8, 9],
      },
    },
    today: {
      researchData: {
        research1: [{ id: 101, lv: encodeNum(12) }],
        research2: [{ id: 201, lv: encodeNum(3) }],
        research4: [0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 0].map(encodeNum),
      },
    },
  },
  'ten technologies': {
    old: { researchData: { research4: [1, 2, 3, 4, 5, 6, 7, 8, 9, 10].map(encodeNum) } },
    today: { researchData: { research4: [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 0].map(encodeNum) } },
  },
  'stars on the cannon, strengthening with the kind, details in `star`': {
    old: {
      userData: played,
      researchData: { research3: [{ id: 215, lv: encodeNum(4), star: 2 }] },
      boxData: {
        mapBox: [
          { type: 1, lv: 14, x: 0, y: 0, hs: 1 },
          { type: 3, lv: 1, x: 1, y: 0, star: { t: 2 } },
        ],
        haveBoxType1: [{ lv: 33, star: 0.7 }, { lv: 12 }],
        haveBoxType2: [{ lv: 15, star: 3 }],
        haveBoxType3: [{ lv: 2, star: { t: 1 } }],
        haveBoxTypeundefined: [],
      },
    },
    today: {
      userData: { NV: 5103 },
      researchData: { research3: [{ id: 215 }, { id: 114 }, { id: 133 }] },
      boxData: {
        mapBox: [
          { type: 1, lv: 14, x: 0, y: 0, d: { i: 5101, l: ONE, star: ONE } },
          { type: 3, lv: 1, x: 1, y: 0, d: { t: 2 } },
        ],
        haveBoxType1: [{ lv: 33, d: { i: 5102, l: ONE, star: encodeNum(5), tf: encodeNum(0.7) } }, { lv: 12 }],
        haveBoxType2: [{ lv: 15, d: { i: 5103, l: encodeNum(4), star: encodeNum(3) } }],
        haveBoxType3: [{ lv: 2, d: { t: 1 } }],
      },
    },
  },
  'a serial number given twice': {
    old: {
      userData: { ...played, NV: 5101 },
      boxData: {
        haveBoxType1: [{ lv: 14, d: { i: 5105, l: ONE, star: ONE } }],
        haveBoxType2: [{ lv: 14, d: { i: 5105, l: ONE, star: ONE } }],
      },
    },
    today: {
      userData: { NV: 5106 },
      boxData: { haveBoxType1: [{ d: { i: 5105 } }], haveBoxType2: [{ d: { i: 5106 } }] },
    },
  },
  'plain daily quests, signed today': {
    old: { userData: { ...played, todySigned: true, activity: undefined }, questData: { killNum: 12, sign: 0 } },
    today: {
      userData: { activity: { sign: [1, ONE, []] } },
      questData: { killNum: [0, 0], sign: [1, 0], pvpPlay: [0, 0] },
    },
  },
  'match levels counted by the old rules': {
    old: { userData: { ...played, pvpData: { lv: encodeTagNum('lv', 39), exp: encodeTagNum('ex', 9), bd: [1] } } },
    today: { userData: { pvpData: { nl: 1, exp: encodeTagNum('ex', 0), bd: [1], activity: { win: [1, ZERO, []] } } } },
  },
  'match levels below 40 keep their experience': {
    old: { userData: { ...played, pvpData: { lv: encodeTagNum('lv', 38), exp: encodeTagNum('ex', 9) } } },
    today: { userData: { pvpData: { nl: 1, exp: encodeTagNum('ex', 9) } } },
  },
  'features that were visited before visits were marked': {
    old: { userData: { ...played, pvpData: { bxTime: 1 }, tiaozhan: { times: 1 } } },
    today: { userData: { pvpData: { guide: 0 }, tiaozhan: { guide: 0 } } },
  },
  'a pet unlocks at stage 151, charges are never negative, and new events are added': {
    old: {
      userData: { ...played, bestStage: 150, addNum: -2, pet: { id: -1 }, activity: { costDiamond: [140, ONE, [0]] } },
    },
    today: {
      userData: {
        addNum: 0,
        pet: { id: 0, dp: ZERO },
        activity: { costDiamond: [140, ONE, [0]], ufo: [1, ZERO, []], topUP: [1, 0] },
      },
    },
  },
  'a tutorial that was not finished': {
    old: { userData: { firstGame: true, bestStage: 1 }, boxData: { haveBoxType1: [{ lv: 4 }] } },
    today: { userData: { firstGame: false }, boxData: { haveBoxType1: [{ lv: 4 }] } },
  },
  'building that never gives level 1 again': {
    old: {
      userData: played,
      researchData: { research4: [0, 0, 0, 0, 40, 30, 20, 10, 0, 0, 0].map(encodeNum) },
      boxData: { haveBoxType1: [{ lv: 1 }, { lv: 3 }], haveBoxType2: [{ lv: 1 }] },
    },
    today: { boxData: { haveBoxType1: [{ lv: 2 }, { lv: 3 }], haveBoxType2: [{ lv: 2 }] } },
  },
  'the pay edition sums up what was paid': {
    old: { userData: { ...played, vip: { lv: 2, exp: 5, giftGeted: [1], firstPay: { 6: 0, 648: 1 } } } },
    today: {
      userData: {
        newPlayerGiftGeted: true,
        vip: { payNum: encodeNum(16), exp: encodeNum(5), giftGeted: [1], firstPay: { 6: 0, 12: 1, 30: 1, 648: 1 } },
        lianchong: { start: new Date(2024, 4, 17).toISOString(), end: new Date(2024, 4, 24).toISOString() },
      },
    },
    context: PAY,
  },
};

test.each(Object.entries(OLD_FORMS))('%s', (_, { old, today, context }) => {
  expect(load(old, context)).toMatchObject(today);
});

test.each([undefined, 1, 1234])('account id %s is replaced by a random one, which stays the same', (id) => {
  const { userData } = load({ userData: { ...played, id } });
  expect(String(userData.id)).toMatch(/^\d{7}$/);
});

test('builds with test values use a fixed account', () => {
  const { userData } = load({ userData: { ...played, id: 77, openId: 5 } }, { ...CONTEXT, test: true });
  expect(userData).toMatchObject({ id: 1234, openId: 1234 });
});

test('only the test account gets its progress from the settings', () => {
  const values = { testDw: '30', pvpLvTest: '12', pvpZzTest: '1_2_0_0_0_0', sltTestStage: '45' };
  const found = [{ test: true }, { test: false }].map((context) => {
    changeSettings(values);
    const { pvpData, slt } = load({ userData: played }, { ...CONTEXT, ...context }).userData;
    changeSettings({});
    return [decodeTagNum(pvpData.dwLv), decodeTagNum(pvpData.lv), pvpData.zz, slt?.stage];
  });
  expect(found).toEqual([
    [30, 11, '1_2_0_0_0_0', encodeNum(45)],
    [1, 0, undefined, undefined],
  ]);
});

describe('damaged saves', () => {
  const cannon = { lv: 14, d: { i: 5120, l: encodeNum(30), star: encodeNum(5), eq: '3_n_n_0' } };
  const save: Save = {
    userData: { ...played, bestStage: 500, stage: 500, NV: 5130, addNum: 3, regDate: 5 },
    gameSet: { b_audio: false },
    timeData: { lastDate: NOW, todyPlayTime: 99 },
    researchData: {
      research1: [
        { id: 101, lv: encodeNum(8) },
        { id: 103, lv: ZERO },
      ],
      research3: [{ id: 114 }],
    },
    stoneData: { haveStone: [{ id: 0, lv: 3, num: 2, type: 0 }], stoneUsed: [[0, -2]] },
    boxData: {
      mapBox: [{ type: 1, x: 2, y: 2, ...cannon }],
      haveBoxType1: [{ lv: 3 }],
      haveBoxType2: [],
      haveBoxType3: [],
      mwBoxs: [{ type: 1, x: 1, y: 1, lv: 14, d: { ...cannon.d, i: 5200 } }],
    },
    questData: { killNum: [12, 0] },
    shareData: { s1: { num: 1, done: 0 } },
    insertAdData: { bannerCloseTime: 2 },
    mapPathData: { road1: [{ x: 0, y: 1 }] },
    version: 2,
  };

  test.each(Object.keys(save))('a damaged "%s" leaves all other records unchanged', (damaged) => {
    const intact = start(storedTexts(save)).info;
    for (const text of ['?', 'bnVsbA==', 'W10=', 'e30=', 'NQ==']) {
      const { info } = start([...storedTexts(save), [damaged, text]]);
      for (const key of Object.keys(save) as (keyof Records)[]) {
        if (key !== damaged && key !== 'userData') expect(info[key]).toEqual(intact[key]);
      }
      if (damaged !== 'userData') expect(info.userData).toMatchObject({ addNum: 3, bestStage: 500 });
    }
  });

  test('incomplete records get their missing parts back', () => {
    const { userData, boxData } = load({
      userData: { ...played, yk: {}, pet: { id: 3 }, tiaozhan: {} } as never,
      boxData: { talouData: {} } as never,
    });
    expect(userData).toMatchObject({ yk: { have: [0, 0] }, pet: { id: 3, equip: {} }, tiaozhan: { times: 0 } });
    expect(boxData.talouData.createTime).toBe(0);
  });

  test('unknown kinds are removed, and counts become whole numbers', () => {
    const { userData, researchData } = load({
      userData: {
        ...played,
        bestStage: 60,
        signDay: 2.5,
        rankMoneyTime: 'x',
        visitData: [[7]],
        pet: { id: 99 },
      } as never,
      researchData: { research1: [{ id: 101 }, { id: 177 }] } as never,
    });
    expect(userData).toMatchObject({
      signDay: 2,
      rankMoneyTime: NOW - 8 * 3_600_000,
      visitData: [[7], []],
      pet: { id: -1 },
    });
    expect(researchData.research1.map(({ id }) => id)).toEqual([101]);
  });

  const towerOn = (type: unknown, ...[main, second, n]: unknown[]) => ({
    boxData: { mapBox: [{ type, lv: 2, x: 2, y: 2, d: { t: 2, z: [main, 0.2], f: [[5, 0.02], second], n } }] },
  });
  const today = new Date(2026, 5, 10).toISOString();

  test.each<[string, Save, Save]>([
    ['a tower', towerOn(true, 12, 'x', {}), towerOn(3, 3, [0, 0.01], 0)],
    [
      'cannons without place or level',
      {
        boxData: {
          mapBox: [{ type: 2, x: null, y: 2, ...cannon }],
          haveBoxType1: [{ lv: {}, d: { ...cannon.d, i: 7, dz: 99 } }],
          haveBoxType2: [],
        },
      },
      { boxData: { mapBox: [], haveBoxType2: [cannon], haveBoxType1: [{ lv: 13, d: { ...cannon.d, i: 7 } }] } },
    ],
    [
      'runes',
      { stoneData: { haveStone: [{ id: 0, lv: 3, num: 2, type: 9 }], stoneUsed: [[0, 17]] } },
      { stoneData: { haveStone: { 0: { id: 0, lv: 3, num: 2, type: 0 } }, stoneUsed: { 0: [0, -3] } } },
    ],
    ['a count', { questData: { killNum: ['x', 1] } }, { questData: { killNum: [0, 1] } }],
    [
      'the account',
      {
        userData: {
          stageM: [ZERO, encodeNum(-7)],
          bestStage: 500,
          pf: { bg: { use: 9, have: [0, 2] } },
          lianchong: { version: 0, start: 'x', num: ONE },
          mrhl: { d: 3, n: ONE },
        },
      },
      {
        userData: {
          bestStage: 500,
          pf: { bg: { use: 0, have: [0, 2] } },
          lianchong: { start: today, num: ONE, geted: [] },
          mrhl: { d: 3, geted: [] },
        },
      },
    ],
  ])('the game starts and keeps everything else after damage to %s', (_, damaged, repaired) => {
    const { userData = {}, ...others } = damaged;
    const world = startGame({
      save: { userData: { ...played, bestStage: 500, ...(userData as object) }, ...others },
      settings: { payGame: true },
    });
    world.seconds(2);
    expect(world.PlayerInfo).toMatchObject(repaired);
  });

  test('monsters can be killed by damage beyond the largest named unit', () => {
    const l = encodeNum(1e9);
    const mapBox = [0, 2, 4].map((x) => ({ type: 1 as const, x, y: 2, lv: 14, d: { ...cannon.d, i: 6000 + x, l } }));
    const { seconds, PlayerInfo } = startGame({
      save: { userData: { ...played, bestStage: 30 }, boxData: { mapBox } },
    });
    seconds(12);
    expect(PlayerInfo.questData.killNum[0]).toBeGreaterThan(0);
  });

  test('serial numbers stay unique even if their counter is lost', () => {
    const { userData: _, ...others } = save;
    expect(start([...storedTexts(others), ['userData', '?']]).info.userData.NV).toBe(5200);
  });

  /** Yields copies of a value in which one part, at any depth, is replaced by an invalid one. */
  function* withInvalidPart(value: unknown): Generator<unknown> {
    if (typeof value !== 'object' || value === null) return;
    for (const key of Object.keys(value)) {
      const put = (part: unknown) => Object.assign(structuredClone(value), { [key]: part });
      for (const invalid of [null, [null], {}, 'x', -1]) yield put(invalid);
      for (const part of withInvalidPart(value[key as never])) yield put(part);
    }
  }

  test.each(['userData', 'researchData', 'stoneData', 'boxData', 'questData'] as const)(
    'an invalid value anywhere in "%s" does not prevent the start',
    (key) => {
      const whole = snapshot(start(storedTexts(save), PAY).info);
      for (const record of withInvalidPart(whole[key])) {
        expect(() => start(storedTexts({ [key]: record }), PAY), JSON.stringify(record)).not.toThrow();
      }
    },
  );
});
