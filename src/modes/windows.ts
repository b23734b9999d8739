/**
 * The windows of bounties, Fun Challenge, lucky house, battle pass and trials. They form one lazy-loaded chunk, which
 * is fetched once the battle is running.
 */

export { bountyAdd, bountyHelp } from './bounty/bountyPopups.ts';
export { xuanshang } from './bounty/bountyWindow.ts';
export { monsterList, tiaozhanHelp, tiaozhanResult, tiaozhanWindow } from './challenge/challengeWindow.ts';
export { zhanbuGods, zhanbuOdds } from './lucky/luckyPopups.ts';
export { zhanbu } from './lucky/luckyWindow.ts';
export { buyPassLevel } from './pass/buyLevelWindow.ts';
export { passExchange } from './pass/exchangeTab.ts';
export { claimedPassRewards, passHelp, zhanling } from './pass/passWindow.ts';
export { sltEnd, sltHelp, sltWindow } from './trials/trialWindow.ts';
