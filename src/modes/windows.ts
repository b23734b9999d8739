/**
 * The windows of bounties, Fun Challenge, lucky house, battle pass and trials. They form one lazy-loaded chunk, which
 * is fetched once the battle is running.
 */
export { xuanshang } from './bounty/bountyRoom.ts';
export { bountyAdd, bountyHelp } from './bounty/bountyWindows.ts';
export { monsterList, tiaozhanHelp, tiaozhanResult, tiaozhanWindow } from './challenge/challengeWindow.ts';
export { zhanbu } from './lucky/luckyHouse.ts';
export { zhanbuGods, zhanbuOdds } from './lucky/luckyWindows.ts';
export { passExchange } from './pass/exchangeTab.ts';
export { passHaul, passHelp, zhanling } from './pass/passWindow.ts';
export { passRaise } from './pass/raiseWindow.ts';
export { sltEnd, sltHelp, sltWindow } from './trials/trialWindow.ts';
