import { firstTokenLock } from '../../core/accountOdds.ts';
import { random } from '../../core/chance.ts';
import { newRecords } from '../../core/defaults.ts';
import { decodeNum, decodeTagNum, encodeNum, encodeTagNum, ONE, ZERO } from '../../core/encoding.ts';
import { isOpen, shownBestStage } from '../../core/features.ts';
import { decodeGold, encodeGold } from '../../core/gold.ts';
import { NumMath } from '../../core/numMath.ts';
import { SALARY_WORK } from '../../core/salary.ts';
import { fill, isEncodedNum } from '../../core/shape.ts';
import { petKinds } from '../../data/pets.ts';
import { settings } from '../../settings.ts';
import type { Step } from './step.ts';

const TEST_ACCOUNT = 1234;
/** Id that all players had in the first versions. */
const SHARED_ACCOUNT = 1;
/** The smallest id that a player can get. Ids have seven digits. */
const FIRST_ACCOUNT = 1_000_000;

const drawAccount = (): number => Math.floor(FIRST_ACCOUNT * (1 + 9 * random()));

export const identity: Step = ({ userData }, { test }) => {
  // Old versions stored `true` for the test account without asking. A player's own choice is stored as a date.
  if (userData.id === TEST_ACCOUNT && userData.dieTipClosed === true) delete userData.dieTipClosed;
  if (test) Object.assign(userData, { id: TEST_ACCOUNT, openId: TEST_ACCOUNT });
  else if (!userData.id || userData.id === SHARED_ACCOUNT || userData.id === TEST_ACCOUNT) userData.id = drawAccount();
};

/** Applies the settings that give the test account a certain progress. */
export const testValues: Step = ({ userData }, { test }) => {
  if (!test) return;
  const { testDw, pvpLvTest, pvpZzTest, sltTestStage } = settings;
  const { pvpData } = userData;
  if (Number(testDw) > 0) pvpData.dwLv = encodeTagNum('dw', Number(testDw));
  if (Number(pvpLvTest) > 0) pvpData.lv = encodeTagNum('lv', Number(pvpLvTest) - 1);
  if (pvpZzTest) pvpData.zz = pvpZzTest;
  if (Number(sltTestStage) > 0) userData.slt = { ...userData.slt, stage: encodeNum(Number(sltTestStage)) };
};

/** Sets the registration date of new accounts. */
export const registration: Step = ({ userData }, { now }) => {
  if (userData.firstGame) userData.regDate ??= now;
};

const toCount = (value: number): number => Math.max(0, Math.floor(value));

/** Reads both stages; the encoded ones take precedence. The game continues at most one stage below the best one. */
export const stagePair: Step = ({ userData }) => {
  const { stageM } = userData;
  const isStage = (text: string) => isEncodedNum(text) && decodeNum(text) >= 0;
  if (Array.isArray(stageM) && stageM.length === 2 && stageM.every(isStage)) {
    [userData.stage, userData.bestStage] = [decodeNum(stageM[0]), decodeNum(stageM[1])];
  }
  userData.bestStage = toCount(userData.bestStage);
  userData.stage = Math.max(toCount(userData.stage), userData.bestStage - 1);
  userData.stageM = [encodeNum(userData.stage), encodeNum(userData.bestStage)];
};

export const gold: Step = ({ userData }) => {
  userData.money = NumMath.turnToNum(decodeGold(userData.monT) ?? userData.money);
  userData.monT = encodeGold(userData.money);
};

/** Starts the achievement for merges from zero if the save has no count. The first versions didn't count merges. */
export const achievements: Step = ({ userData: { achievement, achievementLv } }) => {
  if (!decodeNum(achievement.add) || achievementLv.add === undefined) {
    achievement.add = ZERO;
    achievementLv.add = ZERO;
  }
};

/** Adds fields that are newer than the save, at every depth, so that no feature has to check for them. */
export const wholeRecords: Step = (records, { now }) => {
  const fresh = newRecords(now);
  // The lists of pieces are left out, or they would be filled up with the pieces of a new player.
  for (const key of ['userData', 'questData', 'shareData'] as const) fill<object>(records[key], fresh[key]);
  fill(records.boxData.talouData, fresh.boxData.talouData);
};

/** Removes the copies of replaced days and events that old saves contain. Nothing reads them any more. */
export const replacedRecords: Step = ({ userData }) => {
  Reflect.deleteProperty(userData, 'earlier');
};

/** If the player has already signed in today, counts that for quests and events that are newer than the save. */
export const signIn: Step = ({ userData, questData }) => {
  if (!userData.todySigned) return;
  questData.sign[0] ||= 1;
  if (!decodeNum(userData.activity.sign[1])) userData.activity.sign[1] = ONE;
};

/** Makes these counts whole and not negative. */
export const counts: Step = ({ userData }) => {
  for (const field of ['addNum', 'signDay', 'newPlayerGiftTipTimes'] as const)
    userData[field] = toCount(userData[field]);
};

/** Resets the experience within match levels from 40 on, because the experience that these need has changed. */
export const pvpLevels: Step = ({ userData: { pvpData } }) => {
  if (pvpData.nl === undefined && decodeTagNum(pvpData.lv) + 1 >= 40) pvpData.exp = encodeTagNum('ex', 0);
  pvpData.nl = 1;
};

/** Adds the marks for features that the player hasn't visited yet. In saves that lack them, both count as visited. */
export const firstVisits: Step = ({ userData: { pvpData, tiaozhan } }) => {
  pvpData.guide ??= 0;
  tiaozhan.guide ??= 0;
};

export const petUnlock: Step = ({ userData }) => {
  const { pet } = userData;
  if (!petKinds[pet.id]) pet.id = -1;
  if (pet.id === -1 && isOpen('pet', userData)) pet.id = 0;
  pet.lv = encodeNum(Math.max(1, decodeNum(pet.lv)));
};

/** Adds fields whose first value depends on the player's progress. */
export const sinceStages: Step = ({ userData }, { now }) => {
  if (isOpen('salary', userData)) fill(userData, { rankMoneyTime: now - SALARY_WORK });
  if (shownBestStage(userData) < 230) userData.xinwuBase ??= firstTokenLock();
  userData.onlineTime ??= userData.achievement.onLine;
};
