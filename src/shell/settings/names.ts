import { FORBIDDEN_WORDS } from '../../data/names.ts';
import { valueOr } from '../../host/askOnce.ts';
import { services } from '../../host/services.ts';
import { PlayerInfo } from '../../singletons.ts';

const ALLOWED = /^[A-Za-z0-9\u4E00-\u9FA5]*$/;

/** Returns the built-in list, plus the words of a service if there is one. */
function forbiddenWords(): readonly string[] {
  const serviceWords = valueOr(() => services.minGanCi(), Array.isArray, []);
  const words = serviceWords.filter((word) => typeof word === 'string' && word);
  return [...FORBIDDEN_WORDS, ...words.map((word) => word.toLowerCase())];
}

/** Returns why a name can't be used, or undefined if it can. */
export function refusalReason(name: string): string | undefined {
  if (!name) return '请输入昵称';
  if (name === PlayerInfo.username) return '昵称未做修改';
  if (!ALLOWED.test(name)) return '只能输入汉字、数字和字母';
  const lowerCase = name.toLowerCase();
  return forbiddenWords().some((word) => lowerCase.includes(word)) ? '昵称中有敏感词！' : undefined;
}

/** Stores a new name for the player. */
export function rename(name: string): void {
  const { userData } = PlayerInfo;
  PlayerInfo.username = name;
  userData.userName = encodeURIComponent(name);
  // A free change is always used before any other way to pay.
  userData.freeEditName = undefined;
  PlayerInfo.saveUserData('userData');
}
