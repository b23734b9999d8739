/*
 * Signs in through the calendar window and checks the day counter, the rewards and what signing
 * adds to quests and achievements. Each test starts from a saved signDay, opens the window and
 * taps its buttons by name, with enough time after a tap for the game to react. The user object
 * from begin is the live record, so it shows the changes without being read again.
 */
import { expect, it } from 'vitest';
import { decodeNum } from '../../src/core/encoding.ts';
import type { UserData } from '../../src/core/records.ts';
import type { Button } from '../../src/ui/button.ts';
import { startGame } from '../startGame.ts';

function begin(user: Partial<UserData>, now?: number) {
  const world = startGame({ save: { userData: { stage: 50, bestStage: 50, ...user } }, now });
  world.seconds(2);
  const press = (name: string, seconds = 1.5) => {
    world.tap(world.stage.root.find(name)!);
    world.seconds(seconds);
  };
  return Object.assign(world, { press, user: world.PlayerInfo.userData });
}

it('signs one day of the calendar a day, which counts for quests and achievements', () => {
  const { Main, PlayerInfo, game, press, seconds, user } = begin({ signDay: 3, toadyQuestTimes: 2 });
  Main.open('sign');
  seconds(1);
  // No time passes between these two taps, so a double tap is tested: signDay must go from 3 to 4,
  // not to 5.
  press('signBtn', 0);
  press('signBtn');
  expect(decodeNum(user.gem)).toBe(2700);
  expect(user).toMatchObject({ signDay: 4, todySigned: true, toadyQuestTimes: 3 });
  expect([decodeNum(user.achievement.sign), decodeNum(user.questBuff), PlayerInfo.questData.sign?.[0]]).toEqual([
    1, 0.01, 1,
  ]);
  press('getBtn', 3);
  expect(game.sign).toBeUndefined();
  Main.open('sign');
  seconds(1);
  expect((game.sign!.find('signBtn') as Button).enabled).toBe(false);
  press('signBtn');
  expect(user.signDay).toBe(4);
});

it('gives a tower on the sixth day', () => {
  const { Main, PlayerInfo, press, seconds } = begin({ signDay: 5 });
  Main.open('sign');
  seconds(1);
  press('signBtn');
  expect(PlayerInfo.boxData.haveBoxType3).toEqual([{ lv: 1, d: { t: 0 } }]);
});

it('continues with the monthly calendar if the first week ends while the window is open', () => {
  // Months count from 0, so this is 10 June, ten seconds before midnight. The steps up to the day6
  // check use 7.5 s, and the 8 s after it carry the open window into the next day.
  const evening = new Date(2026, 5, 10, 23, 59, 50).getTime();
  const { Main, game, press, seconds, user } = begin({ signDay: 6, lastLoginDayTime: undefined }, evening);
  Main.open('sign');
  seconds(1);
  press('signBtn');
  press('getBtn', 2);
  Main.open('sign');
  seconds(1);
  expect(game.sign!.find('day6')).toBeDefined();
  seconds(8);
  expect([game.sign!.find('day6'), user.signDay, user.signFirstRound]).toEqual([undefined, 0, false]);
  press('signBtn');
  expect(user.signDay).toBe(1);
});

it('grants nothing for a day that is not in the calendar', () => {
  const { Main, press, seconds, user } = begin({ signDay: 44 });
  Main.open('sign');
  seconds(1);
  press('signBtn');
  // todySigned must stay false as well, or the day would be used up without a reward.
  expect(user).toMatchObject({ signDay: 44, todySigned: false });
});
