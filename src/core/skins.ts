import { SKINS } from '../data/skins.ts';
import { PlayerInfo } from '../singletons.ts';
import type { SkinKind, UserData } from './records.ts';
import { resManager } from './resManager.ts';

export function chosenSkin(kind: SkinKind): number {
  // The background is drawn before old saves have been migrated, so the field may be missing.
  const use = PlayerInfo.userData.pf[kind]?.use;
  return SKINS[kind][use] ? use : 0;
}

/** Returns the skin to draw: the default one until the pictures of the others are loaded. */
export const visibleSkin = (kind: SkinKind): number => (resManager.bundles.skins ? chosenSkin(kind) : 0);

/** Loads the skin pictures if the player has chosen any skin but the default ones. */
export async function fetchSkins(user: UserData | null | undefined): Promise<void> {
  if (Object.values(user?.pf ?? {}).some((skin) => skin?.use > 0)) await resManager.bundle('skins');
}
