import { SKINS } from '../data/skins.ts';
import { PlayerInfo } from '../singletons.ts';
import type { SkinKind, UserData } from './records.ts';
import { resManager } from './resManager.ts';

export function chosenSkin(kind: SkinKind): number {
  // The sky asks before old saves have been brought up to date.
  const use = PlayerInfo.userData.pf[kind]?.use;
  return SKINS[kind][use] ? use : 0;
}

/** The skin that shows: the first one until the pictures of the others are there. */
export const wornSkin = (kind: SkinKind): number => (resManager.bundles.skins ? chosenSkin(kind) : 0);

/** Fetches the pictures for who wears more than the first skins. */
export async function fetchSkins(user: UserData | null | undefined): Promise<void> {
  if (Object.values(user?.pf ?? {}).some((skin) => skin?.use > 0)) await resManager.bundle('skins');
}
