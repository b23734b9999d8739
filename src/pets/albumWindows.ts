import { gearSets, petKinds } from '../data/pets.ts';
import { tween } from '../engine/tween.ts';
import { Main, PlayerInfo } from '../singletons.ts';
import { FullScreenWindow, fitToScreen } from '../ui/fullScreenWindow.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import { onTap } from '../ui/tap.ts';
import { Tooltip } from '../ui/tooltip.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { type AlbumPet, albumLayout, type PetCard } from './albumLayout.ts';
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
  const tooltip = new Tooltip();

  /** Shows the skills of a pet kind above its card, or below it if the tooltip would cover the title. */
  function showDetails(pet: AlbumPet, card: PetCard): boolean {
    // Ignore a second finger while a tooltip is open.
    if (tooltip.active) return false;
    tooltip.active = true;
    const skills = [false, true].map((high) => `${skillTitle(pet.kind, high)}\n${skillEffect(pet.kind, high)}`);
    tooltip.show(pet.name, skills.join('\n'));
    const { y } = node.fromWorld(card.toWorld());
    const distance = (card.height + tooltip.height) / 2;
    const fitsAbove = y + distance + tooltip.height / 2 < Main.node.height / 2 - TOP;
    tooltip.y = fitsAbove ? y + distance : y - distance;
    tooltip.scale = 0.9;
    tween(tooltip).to(0.12, { scale: 1 }, 'backOut').start();
    return true;
  }
  function hideDetails(): void {
    tooltip.active = false;
  }

  const { node, parts } = albumLayout(Main.node.height, showDetails, hideDetails);
  tooltip.active = false;
  node.add(tooltip);
  const window = new FullScreenWindow(node, (space) => {
    fitToScreen(parts, space);
    parts.list.height = space.height - space.top - 180;
    parts.list.y = -180 - parts.list.height / 2;
  });
  watchRecords(
    window,
    () => PlayerInfo.userData.pet.havePets.join(),
    () => {
      const pets = albumPets();
      parts.list.items = pets;
      parts.found.text = `已收集${pets.filter(({ known }) => known).length}/${pets.length}`;
    },
  );
  onTap(parts.close, () => window.close());
  return window;
}

/** Opens the list of equipment sets and their skills. */
export function petSets(): GameWindow | undefined {
  const { node, parts } = setsPopup();
  parts.list.items = Object.entries(gearSets).map(([set, texts]) => ({ set: Number(set), ...texts }));
  return node;
}
