import { random } from '../../core/chance.ts';
import { newRecords } from '../../core/defaults.ts';
import { decodeNum, decodeTagNum, encodeNum, encodeTagNum, ONE, ZERO } from '../../core/encoding.ts';
import { isOpen, shownStage } from '../../core/features.ts';
import { decodeGold, encodeGold } from '../../core/gold.ts';
import { NumMath } from '../../core/numMath.ts';
import { SALARY_WORK } from '../../core/salary.ts';
import { fill, isEncodedNum } from '../../core/shape.ts';
import { firstTokenLock } from '../../core/youth.ts';
import { petKinds } from '../../data/pets.ts';
import { settings } from '../../settings.ts';
import type { Step } from './step.ts';

const TEST_ACCOUNT = 1234;
/** Once every player had this number. */
const EVERYBODY = 1;
/** All have seven digits. */
const LEAST_ACCOUNT = 1_000_000;

const drawAccount = (): number => Math.floor(LEAST_ACCOUNT * (1 + 9 * random()));

export const identity: Step = ({ userData }, { test }) => {
  // Its defeat tip was shut without being asked; what the player chooses himself has a date.
  if (userData.id === TEST_ACCOUNT && userData.dieTipClosed === true) delete userData.dieTipClosed;
  if (test) Object.assign(userData, { id: TEST_ACCOUNT, openId: TEST_ACCOUNT });
  else if (!userData.id || userData.id === EVERYBODY || userData.id === TEST_ACCOUNT) userData.id = drawAccount();
};

/** Settings put the test account where something is to be tried out. */
export const testValues: Step = ({ userData }, { test }) => {
  if (!test) return;
  const { testDw, pvpLvTest, pvpZzTest, sltTestStage } = settings;
  const { pvpData } = userData;
  if (Number(testDw) > 0) pvpData.dwLv = encodeTagNum('dw', Number(testDw));
  if (Number(pvpLvTest) > 0) pvpData.lv = encodeTagNum('lv', Number(pvpLvTest) - 1);
  if (pvpZzTest) pvpData.zz = pvpZzTest;
  if (Number(sltTestStage) > 0) userData.slt = { ...userData.slt, stage: encodeNum(Number(sltTestStage)) };
};

/** An account is as old as its first game. */
export const registration: Step = ({ userData }, { now }) => {
  if (userData.firstGame) userData.regDate ??= now;
};

const whole = (count: number): number => Math.max(0, Math.floor(count));

/** The encoded pair counts; a player resumes at most one stage below the best. */
export const stagePair: Step = ({ userData }) => {
  const { stageM } = userData;
  const isStage = (it: string) => isEncodedNum(it) && decodeNum(it) >= 0;
  if (Array.isArray(stageM) && stageM.length === 2 && stageM.every(isStage)) {
    [userData.stage, userData.bestStage] = [decodeNum(stageM[0]), decodeNum(stageM[1])];
  }
  userData.bestStage = whole(userData.bestStage);
  userData.stage = Math.max(whole(userData.stage), userData.bestStage - 1);
  userData.stageM = [encodeNum(userData.stage), encodeNum(userData.bestStage)];
};

export const gold: Step = ({ userData }) => {
  userData.money = NumMath.turnToNum(decodeGold(userData.monT) ?? userData.money);
  userData.monT = encodeGold(userData.money);
};

/** Merges weren't counted at first: without a count there is no level. */
export const achievements: Step = ({ userData: { achievement, achievementLv } }) => {
  if (!decodeNum(achievement.add) || achievementLv.add === undefined) {
    achievement.add = ZERO;
    achievementLv.add = ZERO;
  }
};

/** What is younger than the save, down to the parts of its parts: every feature finds its own whole. */
export const wholeRecords: Step = (records, { now }) => {
  const fresh = newRecords(now);
  // The boards are lists as long as the player has made them.
  for (const key of ['userData', 'questData', 'shareData'] as const) fill<object>(records[key], fresh[key]);
  fill(records.boxData.talouData, fresh.boxData.talouData);
};

/** The sign-in of today for events that are younger than it. */
export const signIn: Step = ({ userData, questData }) => {
  if (!userData.todySigned) return;
  questData.sign[0] ||= 1;
  if (!decodeNum(userData.activity.sign[1])) userData.activity.sign[1] = ONE;
};

/** Charges and days come whole. */
export const counts: Step = ({ userData }) => {
  for (const field of ['addNum', 'signDay', 'newPlayerGiftTipTimes'] as const) userData[field] = whole(userData[field]);
};

/** Levels from 40 on once took less experience. */
export const pvpLevels: Step = ({ userData: { pvpData } }) => {
  if (pvpData.nl === undefined && decodeTagNum(pvpData.lv) + 1 >= 40) pvpData.exp = encodeTagNum('ex', 0);
  pvpData.nl = 1;
};

/** Rooms that were once left without their mark have been visited. */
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

/** Fields that start at a stage, or with what was counted until then. */
export const sinceStages: Step = ({ userData }, { now }) => {
  if (isOpen('salary', userData)) fill(userData, { rankMoneyTime: now - SALARY_WORK });
  if (shownStage(userData) < 230) userData.xinwuBase ??= firstTokenLock();
  userData.onlineTime ??= userData.achievement.onLine;
};
