import type { Visited } from '../contracts/rewards.ts';
import { host } from '../host/index.ts';
import { Main, PlayerInfo } from '../singletons.ts';
import { follow } from '../ui/follow.ts';

const KEYS = ['visit', 'id', 'score', 'rank', 'name', 'vip'];

const NUMBER = /^\d{1,9}$/;
/** As long as names can be, without marks that texts understand, and decoded to the end. */
const NAME = /^(?!.*%[\da-f]{2})[^\p{C}<>]{1,20}$/iu;
export const isName = (it: unknown): it is string => typeof it === 'string' && it.trim() !== '' && NAME.test(it);

/** Anybody can write such an address: what isn't exactly an invitation is none. */
export function readInvitation({ visit, id, score, rank, vip, ...query }: Record<string, string>): Visited | undefined {
  const name = query.name?.trim() ?? '';
  if (visit !== '1' || ![id, score, rank, vip].every((text) => NUMBER.test(text)) || !NAME.test(name)) return undefined;
  return { id: Number(id), score: Number(score), rank: Number(rank), name, vip: Number(vip) };
}

/** The first game teaches, and nothing else is asked in it. */
const afterLessons = (action: () => void): void =>
  follow(
    Main.node,
    () => PlayerInfo.userData.firstGame,
    (learning) => learning || action(),
  );

/** Whoever brought a newcomer here is kept with him. */
function keepInviter({ inviter = '' }: Record<string, string>): void {
  const { userData } = PlayerInfo;
  if (!userData.firstGame || userData.inviter || !NUMBER.test(inviter) || Number(inviter) === userData.id) return;
  userData.inviter = Number(inviter);
  PlayerInfo.saveUserData('userData');
}

/** A friend's invitation brought the player here. */
export function shareVisitByQuery(query: Record<string, string>): void {
  keepInviter(query);
  const friend = readInvitation(query);
  if (!friend) return;
  afterLessons(() =>
    Main.open(
      { name: 'yesOrNo', turn: 'last' },
      { title: '是否参观', text: '有好友邀请参观\n是否前去？', yes: '去参观', onYes: () => Main.open('visit', friend) },
    ),
  );
}

/** The page may have been opened by a friend's link. Newcomers keep it in the address as long as they learn. */
export function shareVisitByLink(): void {
  keepInviter(host.lifecycle.takeQuery?.(['inviter']) ?? {});
  afterLessons(() => shareVisitByQuery(host.lifecycle.takeQuery?.(KEYS) ?? {}));
}
