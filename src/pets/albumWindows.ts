import { gearSets, petKinds } from '../data/pets.ts';
import { tween } from '../engine/tween.ts';
import { Main, PlayerInfo } from '../singletons.ts';
import { FullScreenWindow, fitToScreen } from '../ui/fullScreenWindow.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import { onTap } from '../ui/tap.ts';
import { Tooltip } from '../ui/tooltip.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { type AlbumPet, albumLayout } from './albumLayout.ts';
import { skillEffect, skillTitle } from './petRules.ts';
import { setsPopup } from './setsPopup.ts';

/** Height reserved for the title. */
const TOP = 110;

function albumPets(): AlbumPet[] {
  const { havePets } = PlayerInfo.userData.pet;
  return petKinds.map(({ name, skill }, kind) => ({
    kind,
    name,
    skills: skill ? [skill.name, `高级${skill.name}`] : ['暂无技能', ''],
    known: kind === 0 || havePets.includes(kind),
  }));
}

/** Opens the album with all pet kinds. Holding the details button of a known kind shows its skills. */
export function petAlbum(): GameWindow | undefined {
  const card = new Tooltip();
  const { node, parts } = albumLayout(Main.node.height, (pet, cell) => {
    // Ignore a second finger while a tooltip is open.
    if (pet && card.active) return false;
    card.active = pet !== undefined;
    if (!pet || !cell) return true;
    const skills = [false, true].map((high) => `${skillTitle(pet.kind, high)}\n${skillEffect(pet.kind, high)}`);
    card.show(pet.name, skills.join('\n'));
    // Show the tooltip above the finger, or below it if it would cover the title.
    const { y } = node.fromWorld(cell.toWorld());
    const way = (cell.height + card.height) / 2;
    card.y = y + way + card.height / 2 < Main.node.height / 2 - TOP ? y + way : y - way;
    card.scale = 0.9;
    tween(card).to(0.12, { scale: 1 }, 'backOut').start();
    return true;
  });
  card.active = false;
  node.add(card);
  const room = new FullScreenWindow(node, (space) => {
    fitToScreen(parts, space);
    parts.list.height = space.height - space.top - 180;
    parts.list.y = -180 - parts.list.height / 2;
  });
  watchRecords(
    room,
    () => PlayerInfo.userData.pet.havePets.join(),
    () => {
      const pets = albumPets();
      parts.list.items = pets;
      parts.found.text = `已收集${pets.filter(({ known }) => known).length}/${pets.length}`;
    },
  );
  onTap(parts.close, () => room.close());
  return room;
}

/** Opens the list of equipment sets and their skills. */
export function petSets(): GameWindow | undefined {
  const { node, parts } = setsPopup();
  parts.list.items = Object.entries(gearSets).map(([set, texts]) => ({ set: Number(set), ...texts }));
  return node;
}
