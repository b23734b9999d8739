/*
 * Checks when a pet may leave on a journey, how it eats on the way, and what it brings back. Time
 * passes either in the running game or through travel, which adds seconds at once as after an
 * absence. Rewards are drawn when the journey ends, so tests choose the random source before that:
 * a constant 0 makes every chance succeed, and a seeded one gives repeatable statistics. The light
 * set is equipment with tz 9.
 */
import { describe, expect, it } from 'vitest';
import { createRandom } from '../../src/battle/core/random.ts';
import { useRandom } from '../../src/core/chance.ts';
import { decodeNum, encodeNum } from '../../src/core/encoding.ts';
import type { PetEquip, PetRecord } from '../../src/core/records.ts';
import { ITEM } from '../../src/data/itemIds.ts';
import { travel } from '../../src/pets/travel.ts';
import {
  endTravel,
  FIND_CHANCES,
  isTravelling,
  startTravel,
  travelEnded,
  travelRefusal,
} from '../../src/pets/travelRules.ts';
import { startGame } from '../startGame.ts';

/**
 * Fills all three equipment slots with the same tz, because a set needs them all.
 */
const worn = (tz: number) => ({
  xl: { id: 4001, n: 1, tz },
  head: { id: 4002, n: 1, tz },
  shou: { id: 4003, n: 1, tz },
});

/**
 * The default pet just has the required level of 30 and 100 food, and fields given in the argument
 * replace these. Spare is the number of pieces in the bag, which matters because a full bag
 * prevents a journey.
 */
function begin(pet: Partial<PetRecord> = {}, spare = 0) {
  const equips: PetEquip[] = Array.from({ length: spare }, () => ({ id: 4001, n: 0.5 }));
  const game = startGame({
    save: {
      userData: {
        stage: 200,
        bestStage: 200,
        bag: { items: [], boxs: [], equips, activity: [] },
        pet: { id: 0, lv: encodeNum(30), exp: encodeNum(100), equip: {}, havePets: [0], ...pet } as PetRecord,
      },
    },
  });
  game.seconds(2);
  return { game, pet: game.PlayerInfo.userData.pet, food: () => decodeNum(game.PlayerInfo.userData.pet.exp) };
}

// Each refused row lies just outside its limit: level 29 of 30, food 24 of 25, food 6 of 7, and 30
// pieces in the bag. The last row has 25 food and 29 pieces, and is accepted.
it.each<[string, Partial<PetRecord>, number, string | undefined]>([
  ['needs a pet with level 30', { lv: encodeNum(29) }, 0, '宠物达到30级才能外出游历'],
  ['needs food for five minutes', { exp: encodeNum(24) }, 0, '至少需要25点饱食度'],
  ['needs half the food with the light set', { exp: encodeNum(6), equip: worn(9) }, 0, '至少需要7点饱食度'],
  ['needs space for more equipment', {}, 30, '装备已满，请升级科技或回收'],
  ['is possible otherwise', { exp: encodeNum(25) }, 29, undefined],
])('a journey %s', (_, record, spare, refusal) => {
  begin(record, spare);
  expect(travelRefusal()).toBe(refusal);
});

it('a journey starts and ends in its window, and the rewards are saved', () => {
  const { game, pet } = begin();
  const { Main } = game;
  Main.open('petTravel');
  game.seconds(1);
  game.tap(game.game.petTravel!.find('startBtn')!);
  game.seconds(1);
  // Starting closes the window. From then on the refusal concerns the return, which needs at least
  // five minutes of travel.
  expect([isTravelling(), travelRefusal(), game.game.petTravel]).toEqual([true, '游历时间不足5分钟', undefined]);

  // With a random source of 0, every minute brings every reward.
  game.seconds(300);
  // Five minutes at 5 food each take 25 of the 100.
  expect(decodeNum(pet.exp)).toBe(75);
  useRandom(() => 0);
  const diamonds = decodeNum(game.PlayerInfo.userData.diamond);
  // Opening the window after enough time ends the journey by itself. The button tapped below then
  // only has to close the window.
  Main.open('petTravel');
  game.seconds(3);
  expect(isTravelling()).toBe(false);
  game.tap(game.game.petTravel!.find('takeBtn')!);
  game.seconds(1);
  expect(game.game.petTravel).toBeUndefined();

  // A second game started from the same storage proves that the rewards were saved, not just added
  // in memory. Five minutes bring five diamonds, five pieces and five of item 1012.
  const later = startGame({ storage: game.storage });
  later.seconds(1);
  const { userData } = later.PlayerInfo;
  expect(userData.pet.yt).toBeUndefined();
  expect(decodeNum(userData.diamond)).toBe(diamonds + 5);
  expect(userData.bag.equips).toHaveLength(5);
  expect(userData.bag.items).toEqual([{ id: 1012, num: encodeNum(5) }]);
});

it('the pet can return even if the clock was ahead when it left', () => {
  // The journey has already counted 240 seconds, and its start lies in the future. The return must
  // depend on the counted time, since a difference from the start time would be negative.
  const { game, pet } = begin({ youliTime: 240, yt: new Date(2027, 0, 1).getTime() });
  expect(travelRefusal()).toBe('游历时间不足5分钟');
  game.seconds(60);
  expect([travelRefusal(), Math.floor(pet.youliTime! / 60)]).toEqual([undefined, 5]);
});

it('a journey does not start if the food was used up while the window was open', () => {
  const { game, pet } = begin();
  game.Main.open('petTravel');
  game.seconds(1);
  // Lowers the food below the minimum after the window has been drawn, so the button must check
  // the conditions again when it is tapped.
  pet.exp = encodeNum(24);
  game.tap(game.game.petTravel!.find('startBtn')!);
  expect(isTravelling()).toBe(false);
});

describe('the light set', () => {
  it('lets the pet eat only every two minutes, online and offline', () => {
    const online = begin({ equip: worn(9) });
    startTravel();
    online.game.seconds(600);
    // Ten minutes contain five meals of 5 food, so 100 becomes 75.
    expect(online.food()).toBe(75);
    // One minute is already counted and no meal has been eaten yet. The 540 seconds added below
    // lead to minute 10 and pass the same five meals as online.
    const away = begin({ equip: worn(9), youliTime: 60, youliTime_double: 60 });
    travel(540);
    expect(away.food()).toBe(75);
  });

  it('ends a journey after one hour, with the rewards of two hours', () => {
    const { game, pet } = begin({ equip: worn(9), exp: encodeNum(1000) });
    startTravel();
    // The odd 51 seconds leave a part of a minute in the counters, which must not carry over into
    // the next journey.
    game.seconds(51);
    Object.assign(pet, { yt: pet.yt! - 4 * 3_600_000 });
    travel(4 * 3600);
    expect(travelEnded()).toBe(true);
    useRandom(() => 0);
    // One piece per minute for two hours makes 120, although the pet was limited to one hour.
    expect(endTravel().pieces).toHaveLength(120);
    // The next journey starts at zero.
    game.PlayerInfo.userData.bag.equips = [];
    // The bag was emptied first because 30 pieces already prevent a journey. Five minutes now
    // count double and give ten pieces, and any time left over from the first journey could raise
    // that number.
    startTravel();
    pet.yt! -= 300_000;
    travel(300);
    expect(endTravel().pieces).toHaveLength(10);
  });
});

it('rewards match their chances, and short journeys bring no pills', () => {
  const { game, pet } = begin();
  const { bag } = game.PlayerInfo.userData;
  useRandom(createRandom(7));
  const found = { gear: 0, diamond: 0, bread: 0, pill: 0 };
  const TRIPS = 400;
  for (let trip = 0; trip < TRIPS; trip++) {
    // Sets two hours directly instead of letting them pass, so each trip makes 120 draws per kind
    // and 400 trips make 48000.
    pet.youliTime = 7200;
    bag.equips = [];
    const { gains, pieces } = endTravel();
    found.gear += pieces.length;
    for (const gain of gains) {
      if (gain.kind === 'diamond') found.diamond += gain.num;
      else if (gain.kind === 'item') found[gain.id === ITEM.fineBread ? 'bread' : 'pill'] += gain.num;
    }
  }
  for (const [kind, chance] of Object.entries(FIND_CHANCES)) {
    const share = found[kind as keyof typeof found] / (TRIPS * 120);
    // Allows four standard deviations of a share measured over 48000 draws. A chance of 0.1, for
    // example, could be off by about 0.0055. The fixed seed keeps the result the same in each run.
    expect(Math.abs(share - chance)).toBeLessThan(4 * Math.sqrt((chance * (1 - chance)) / (TRIPS * 120)));
  }
  useRandom(() => 0);
  pet.youliTime = 19 * 60;
  bag.equips = [];
  // Even when every draw succeeds, 19 minutes give just two gains, with one unit per minute each.
  // A pill would appear as a third entry.
  expect(endTravel().gains.map(({ num }) => num)).toEqual([19, 19]);
});
