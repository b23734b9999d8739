import { resManager } from '../core/resManager.ts';
import { eachTick } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { boxsMap, PlayerInfo } from '../singletons.ts';
import { follow } from '../ui/follow.ts';
import { PetView } from '../ui/petView.ts';
import { FlyingPet } from './battlePet.ts';
import { petLevel, petTraits } from './petRules.ts';

/** Beside a cannon it is a small guest. */
const SIZE = 0.4;
const BOB = { height: 4, ticks: 20 };
/** How much of the way to its direction it turns in a tick, and how far it leans into a shot. */
const TURN = 0.22;
const LEAN = 0.35;

/** How far up or down it aims, -90 to 90 degrees. */
function steepness({ aim = 0, facing }: FlyingPet): number {
  if (aim === 0 || facing === 1) return aim;
  return aim > 0 ? aim - 180 : aim + 180;
}

/** How far below it its shadow falls. */
const HEIGHT = 150;

/** The pet on its field. */
class PetOnField extends PetView {
  #ticks = 0;
  #turn = 1;

  constructor(kind: number) {
    super(kind);
    const shadow = this.add(new Sprite('fx/shadow'), 0);
    shadow.y = -HEIGHT;
    shadow.width = 130;
    shadow.height = 34;
    shadow.opacity = 150;
  }

  follow(pet: FlyingPet, scale: number): void {
    const size = SIZE * scale;
    this.#ticks++;
    this.#turn += (pet.facing - this.#turn) * TURN;
    this.place(pet.x, pet.y + BOB.height * Math.sin(this.#ticks / BOB.ticks));
    this.scaleX = size * this.#turn;
    this.scaleY = size;
    this.angle += (LEAN * steepness(pet) - this.angle) * TURN;
    this.pose = pet.pose;
  }
}

/** What the cannons have of it. */
function loan(): string {
  const { id, highSkill, sq5 } = PlayerInfo.userData.pet;
  return `${id} ${highSkill} ${sq5}`;
}

/** Brings the pet to the battle. Whatever becomes of it in its room, it follows the records. */
export function mountPet(mapNode: Node): void {
  const pet = new FlyingPet();
  boxsMap.pet = pet;
  let view: PetOnField | undefined;

  async function show(kind: number): Promise<void> {
    await resManager.bundle('pets');
    if (PlayerInfo.userData.pet.id !== kind || mapNode.destroyed) return;
    view?.destroy();
    view = new PetOnField(kind);
    view.name = 'pet';
    view.order = -1;
    view.level = petLevel();
    mapNode.add(view);
  }

  follow(
    mapNode,
    () => JSON.stringify(petTraits()),
    () => {
      const traits = petTraits();
      pet.become(traits);
      if (traits) void show(traits.kind);
    },
  );
  follow(mapNode, loan, () => boxsMap.updateStoneOrResearchBuff());
  eachTick(mapNode, () => {
    if (!view) return;
    view.active = pet.joins && pet.chosen;
    if (view.active) view.follow(pet, boxsMap.node.scaleY);
  });
}
