import { resManager } from '../core/resManager.ts';
import { eachTick } from '../engine/component.ts';
import type { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { boxsMap, PlayerInfo } from '../singletons.ts';
import { PetView } from '../ui/petView.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { FlyingPet } from './flyingPet.ts';
import { petLevel, petTraits } from './petRules.ts';

/** Scale of the pet on the battlefield. */
const SCALE = 0.4;
/** Vertical movement while flying. `ticks` is the time per radian of the sine wave. */
const HOVER = { height: 4, ticks: 20 };
/** Share of the remaining turn that the pet makes in each tick, and how far it tilts towards its target. */
const TURN_SPEED = 0.22;
const TILT = 0.35;
/** Distance of the shadow below the pet. */
const SHADOW_DISTANCE = 150;

/** Returns the angle between the shot and the horizontal, from -90 to 90 degrees. */
function tiltOf({ aim = 0, facing }: FlyingPet): number {
  if (aim === 0 || facing === 1) return aim;
  return aim > 0 ? aim - 180 : aim + 180;
}

/** Picture of the pet on the battlefield, with its shadow. */
class FieldPetView extends PetView {
  #ticks = 0;
  /** Horizontal scale: 1 facing right, -1 facing left, in between while turning. */
  #turn = 1;

  constructor(kind: number) {
    super(kind);
    const shadow = this.add(new Sprite('fx/shadow'), 0);
    shadow.y = -SHADOW_DISTANCE;
    shadow.width = 130;
    shadow.height = 34;
    shadow.opacity = 150;
  }

  /** Updates position, direction and pose from the battle. */
  follow(pet: FlyingPet, scale: number): void {
    const fullScale = SCALE * scale;
    this.#ticks++;
    this.#turn += (pet.facing - this.#turn) * TURN_SPEED;
    this.place(pet.x, pet.y + HOVER.height * Math.sin(this.#ticks / HOVER.ticks));
    this.scaleX = fullScale * this.#turn;
    this.scaleY = fullScale;
    this.angle += (TILT * tiltOf(pet) - this.angle) * TURN_SPEED;
    this.pose = pet.pose;
  }
}

/** Returns a string that changes whenever the pet's bonuses for cannons change. */
function cannonBonusState(): string {
  const { id, highSkill, sq5 } = PlayerInfo.userData.pet;
  return `${id} ${highSkill} ${sq5}`;
}

/** Adds the pet to the battle and updates it whenever the pet in the save changes. */
export function addPetToBattle(mapNode: Node): void {
  const pet = new FlyingPet();
  boxsMap.pet = pet;
  let view: FieldPetView | undefined;

  async function show(kind: number): Promise<void> {
    await resManager.bundle('pets');
    if (PlayerInfo.userData.pet.id !== kind || mapNode.destroyed) return;
    view?.destroy();
    view = new FieldPetView(kind);
    view.name = 'pet';
    view.order = -1;
    view.level = petLevel();
    mapNode.add(view);
  }

  watchRecords(
    mapNode,
    () => JSON.stringify(petTraits()),
    () => {
      const traits = petTraits();
      pet.become(traits);
      if (traits) void show(traits.kind);
    },
  );
  watchRecords(mapNode, cannonBonusState, () => boxsMap.updateStoneOrResearchBuff());
  eachTick(mapNode, () => {
    if (!view) return;
    view.active = pet.isFighting && pet.chosen;
    if (view.active) view.follow(pet, boxsMap.node.scaleY);
  });
}
