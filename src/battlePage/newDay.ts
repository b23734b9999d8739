import { PlayerInfo } from '../singletons.ts';

/** Resets the number of UFOs left for today, and the count of dropped festival gifts. */
export function newDay(): void {
  const { userData } = PlayerInfo;
  userData.todyUfo = 60;
  delete userData.sdtgNum;
}
