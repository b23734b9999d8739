import { FORBIDDEN_WORDS } from '../../data/names.ts';
import { said } from '../../host/asked.ts';
import { services } from '../../host/services.ts';
import { PlayerInfo } from '../../singletons.ts';

const PLAIN = /^[A-Za-z0-9\u4E00-\u9FA5]*$/;

/** The game's own, and those that a service has. */
function forbiddenWords(): readonly string[] {
  const more = said(() => services.minGanCi(), Array.isArray, []);
  const words = more.filter((word) => typeof word === 'string' && word);
  return [...FORBIDDEN_WORDS, ...words.map((word) => word.toLowerCase())];
}

/** Why a player can't be called so. */
export function refusal(name: string): string | undefined {
  if (!name) return '请输入昵称';
  if (name === PlayerInfo.username) return '昵称未做修改';
  if (!PLAIN.test(name)) return '只能输入汉字、数字和字母';
  const small = name.toLowerCase();
  return forbiddenWords().some((word) => small.includes(word)) ? '昵称中有敏感词！' : undefined;
}

export function rename(name: string): void {
  const { userData } = PlayerInfo;
  PlayerInfo.username = name;
  userData.userName = encodeURIComponent(name);
  // Whoever has one uses it before all else.
  userData.freeEditName = undefined;
  PlayerInfo.saveUserData('userData');
}
