import type { VisitedPlayer } from '../contracts/rewards.ts';
import { host } from '../host/index.ts';
import { Main, PlayerInfo } from '../singletons.ts';
import { watchRecords } from '../ui/watchRecords.ts';

const INVITATION_KEYS = ['visit', 'id', 'score', 'rank', 'name', 'vip'];

const NUMBER = /^\d{1,9}$/;
/** A name of up to 20 characters, without `<` and `>`, which text markup uses, and without remaining URL escapes. */
const NAME = /^(?!.*%[\da-f]{2})[^\p{C}<>]{1,20}$/iu;
/** Returns whether a value from outside can be shown as a name. */
export const isName = (value: unknown): value is string =>
  typeof value === 'string' && value.trim() !== '' && NAME.test(value);

/** Reads a friend's invitation from the address. Anybody can write an address, so every value must be valid. */
export function readInvitation({
  visit,
  id,
  score,
  rank,
  vip,
  ...query
}: Record<string, string>): VisitedPlayer | undefined {
  const name = query.name?.trim() ?? '';
  if (visit !== '1' || ![id, score, rank, vip].every((text) => NUMBER.test(text)) || !NAME.test(name)) return undefined;
  return { id: Number(id), score: Number(score), rank: Number(rank), name, vip: Number(vip) };
}

/** Calls the action after the player's first game, which is the tutorial. */
const afterTutorial = (action: () => void): void =>
  watchRecords(
    Main.node,
    () => PlayerInfo.userData.firstGame,
    (isLearning) => isLearning || action(),
  );

/** Saves who invited a new player. */
function saveInviter({ inviter = '' }: Record<string, string>): void {
  const { userData } = PlayerInfo;
  if (!userData.firstGame || userData.inviter || !NUMBER.test(inviter) || Number(inviter) === userData.id) return;
  userData.inviter = Number(inviter);
  PlayerInfo.saveUserData('userData');
}

/** Handles a friend's invitation: saves who invited the player, and offers to visit the friend. */
export function shareVisitByQuery(query: Record<string, string>): void {
  saveInviter(query);
  const friend = readInvitation(query);
  if (!friend) return;
  afterTutorial(() =>
    Main.open(
      { name: 'yesOrNo', turn: 'last' },
      { title: '是否参观', text: '有好友邀请参观\n是否前去？', yes: '去参观', onYes: () => Main.open('visit', friend) },
    ),
  );
}

/** Handles an invitation in the page's address. For new players it stays there until the tutorial is over. */
export function shareVisitByLink(): void {
  saveInviter(host.lifecycle.takeQuery?.(['inviter']) ?? {});
  afterTutorial(() => shareVisitByQuery(host.lifecycle.takeQuery?.(INVITATION_KEYS) ?? {}));
}
