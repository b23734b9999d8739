import { itemCount } from '../../core/bag.ts';
import { decodeTagNum } from '../../core/encoding.ts';
import { matchExperienceNeeded, matchLevel, maxMatchLevel } from '../../core/matchLevel.ts';
import { ranks } from '../../core/matchRanks.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { exclusiveKinds, rankOf } from '../../data/matches.ts';
import { placeInGrid } from '../../engine/grid.ts';
import type { Node } from '../../engine/node.ts';
import { game, PlayerInfo } from '../../singletons.ts';
import { showRedDot } from '../../ui/redDot.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { fragmentsOf, idsOf, type Kind, Loadout } from '../loadout/loadout.ts';
import { exclusivesInUse, myEntry } from '../play/myEntry.ts';
import { hasHelpers, lockTextOf } from '../play/slots.ts';
import { RoadField } from '../roadField.ts';
import type { LobbyParts } from './lobbyLayout.ts';
import type { SlotIcon } from './slotIcon.ts';

/** Scale of the field on its card. */
const FIELD_SCALE = 0.4;
const EXCLUSIVE_STEP = 80;

function showLevel({ level, exp, techBtnTitle }: LobbyParts): void {
  const own = matchLevel();
  const has = decodeTagNum(PlayerInfo.userData.pvpData.exp);
  const needs = matchExperienceNeeded(own);
  const full = own >= maxMatchLevel();
  level.text = own;
  exp.share = full ? 1 : has / needs;
  exp.text = full ? '已满级' : `${has}/${needs}`;
  techBtnTitle.text = hasHelpers() ? '科技\r\n&\r\n助阵' : '被动\r\n科技';
}

/**
 * Shows the equipped skills or technologies. The card has a red dot if the player can equip another one or has enough
 * fragments to make one.
 */
function showSlots(card: Node, kind: Kind, icons: readonly SlotIcon[]): void {
  const { slots, isFull } = new Loadout(kind);
  for (const [slot, id] of slots.entries()) icons[slot].show(kind, id, lockTextOf(kind, slot) !== '');
  const more = idsOf(kind).some((id) => {
    const pieces = fragmentsOf(kind, id);
    return pieces ? pieces[0] >= pieces[1] : !isFull && !slots.includes(id);
  });
  showRedDot(card, more);
}

function showExclusives({ exclusives, noExclusive }: LobbyParts): void {
  const levels = exclusivesInUse();
  const { items } = exclusives;
  for (const [index, cannon] of items.entries()) {
    cannon.active = levels[index] > 0;
    cannon.showKind(exclusiveKinds[index]);
  }
  const shown = items.filter(({ active }) => active);
  placeInGrid(shown, items.length, EXCLUSIVE_STEP);
  noExclusive.active = shown.length === 0;
}

/** Keeps the lobby up to date with the player's records. */
export function showPlayer(parts: LobbyParts): void {
  const { hero, loadout, topBar } = parts;
  let known: number | undefined;
  watchRecords(
    hero,
    () => ranks.stars(),
    (stars) => {
      parts.badge.show(rankOf(stars));
      // After a match, the result window already shows the change.
      if (known !== undefined && !game.zhandou && !game.pvpEndGame) tip('段位已刷新');
      known = stars;
    },
  );
  watchRecords(
    topBar,
    () => ranks.season(),
    (season) => {
      parts.seasonLb.text = season;
    },
  );
  watchRecords(
    topBar,
    () => itemCount(ITEM.starCard),
    (cards) => {
      parts.cards.text = `x${cards}`;
    },
  );
  watchRecords(
    topBar,
    () => ranks.crowns(),
    (crowns) => {
      parts.kings.text = `x${crowns}`;
    },
  );
  const field = parts.mapPlace.add(new RoadField());
  field.scale = FIELD_SCALE;
  watchRecords(
    loadout,
    () => JSON.stringify([PlayerInfo.userData.pvpData, PlayerInfo.boxData.pvpPath]),
    () => {
      showLevel(parts);
      showSlots(parts.skillBtn, 'skill', parts.skills.items);
      showSlots(parts.techBtn, 'tech', parts.techs.items);
      showExclusives(parts);
      field.showRoad(myEntry().map.path);
    },
  );
}
