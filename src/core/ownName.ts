import { PlayerInfo } from '../singletons.ts';

/** Whoever hasn't given himself a name is called by his number. */
export const ownName = (): string => PlayerInfo.username || `玩家${PlayerInfo.userData.id}`;
