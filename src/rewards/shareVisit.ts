import type { Visited } from '../contracts/rewards.ts';
import { Main } from '../singletons.ts';

const NUMBER = /^\d{1,9}$/;
/** As long as names can be, without marks that texts understand, and decoded to the end. */
const NAME = /^(?!.*%[\da-f]{2})[^\p{C}<>]{1,20}$/iu;

/** Anybody can write such an address: what isn't exactly an invitation is none. */
export function readInvitation({ id, score, rank, vip, ...query }: Record<string, string>): Visited | undefined {
  const name = query.name?.trim() ?? '';
  if (![id, score, rank, vip].every((text) => NUMBER.test(text)) || !NAME.test(name)) return undefined;
  return { id: Number(id), score: Number(score), rank: Number(rank), name, vip: Number(vip) };
}

/** A friend's invitation brought the player here. */
export function shareVisitByQuery(query: Record<string, string>): void {
  const friend = readInvitation(query);
  if (!friend) return;
  Main.regPopFunc('yesOrNo', [
    { title: '是否参观', text: '有好友邀请参观\n是否前去？', yes: '去参观', onYes: () => Main.open('visit', friend) },
  ]);
}
