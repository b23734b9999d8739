import { PlayerInfo } from '../singletons.ts';

/** UFOs that may come, and festival gifts that monsters have dropped. */
export function newDay(): void {
  const { userData } = PlayerInfo;
  userData.todyUfo = 60;
  delete userData.sdtgNum;
}
