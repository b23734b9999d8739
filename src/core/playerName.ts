import { PlayerInfo } from '../singletons.ts';

export const defaultPlayerName = (): string => `玩家${PlayerInfo.userData.id}`;

/** Returns the player's name, or a numbered default if they haven't chosen one. */
export const playerName = (): string => PlayerInfo.username || defaultPlayerName();
