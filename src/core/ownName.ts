import { PlayerInfo } from '../singletons.ts';

export const numberedName = (): string => `玩家${PlayerInfo.userData.id}`;

/** Whoever hasn't given himself a name is called by his number. */
export const ownName = (): string => PlayerInfo.username || numberedName();
