import { type B64TagNum, decodeTagNum } from '../../core/encoding.ts';
import {
  type MatchSkill,
  type MatchTech,
  matchSkills,
  matchTechs,
  skillText,
  techText,
} from '../../data/matchSkills.ts';
import { PlayerInfo } from '../../singletons.ts';
import { helpersOf, SKILL_SLOTS, TECH_SLOTS } from '../core/entry.ts';
import { myEntry } from '../play/myEntry.ts';
import { lockTextOf, type SlotKind, UNLOCK_LEVELS } from '../play/slots.ts';

export type Kind = 'skill' | 'tech';

const openSlots = (kind: SlotKind): number => UNLOCK_LEVELS[kind].filter((_, slot) => !lockTextOf(kind, slot)).length;

/* Owned skills and technologies */

const tableOf = (kind: Kind): Readonly<Record<number, MatchSkill | MatchTech>> =>
  kind === 'skill' ? matchSkills : matchTechs;

export const idsOf = (kind: Kind): number[] => Object.keys(tableOf(kind)).map(Number);

function owned(kind: Kind): { have: number[]; pieces: Record<string, B64TagNum> } {
  const { skillHave, skillSuip, bdHave, bdSuip } = PlayerInfo.userData.pvpData;
  return kind === 'skill' ? { have: skillHave, pieces: skillSuip } : { have: bdHave, pieces: bdSuip };
}

/**
 * Returns how many fragments the player has and needs. Returns undefined if the player already owns the skill or
 * technology.
 */
export function fragmentsOf(kind: Kind, id: number): [has: number, needs: number] | undefined {
  const { fragments } = tableOf(kind)[id];
  const { have, pieces } = owned(kind);
  return !fragments || have.includes(id) ? undefined : [decodeTagNum(pieces[id]), fragments];
}

/** Combines fragments into a skill or technology. Surplus fragments are lost. */
export function compose(kind: Kind, id: number): boolean {
  const [has, needs] = fragmentsOf(kind, id) ?? [0, 1];
  if (has < needs) return false;
  const { have, pieces } = owned(kind);
  have.push(id);
  delete pieces[id];
  PlayerInfo.saveUserData('userData');
  return true;
}

/* Loadout of the next match */

/** A loadout that the player is editing. Empty slots are 0. Only `save` stores it. */
export class Loadout {
  readonly kind: Kind;
  readonly slots: number[];
  /** Helper technologies by slot. */
  readonly helpers: number[];

  constructor(kind: Kind) {
    this.kind = kind;
    const { skill, bd, zz } = myEntry();
    const saved = kind === 'skill' ? skill : bd;
    this.slots = Array.from({ length: kind === 'skill' ? SKILL_SLOTS : TECH_SLOTS }, (_, slot) => saved[slot] ?? 0);
    this.helpers = helpersOf(zz);
    this.#tidy();
  }

  /** Closes gaps between skills, and removes helpers that are also equipped themselves. */
  #tidy(): void {
    const { slots, helpers } = this;
    if (this.kind === 'skill') slots.sort((a, b) => Number(a === 0) - Number(b === 0));
    for (const [slot, id] of helpers.entries()) if (slots.includes(id)) helpers[slot] = 0;
  }

  get isFull(): boolean {
    return this.slots.slice(0, openSlots(this.kind)).every((id) => id > 0);
  }

  /** Equips it in the first free slot, or in the given one in place of its content. */
  equip(id: number, slot = this.slots.indexOf(0)): void {
    if (slot < 0 || lockTextOf(this.kind, slot)) return;
    this.slots[slot] = id;
    this.#tidy();
  }

  equipAsHelper(id: number, slot: number): void {
    if (lockTextOf('helper', slot)) return;
    this.remove(id);
    this.helpers[slot] = id;
  }

  remove(id: number): void {
    for (const list of [this.slots, this.helpers]) {
      const slot = list.indexOf(id);
      if (slot >= 0) list[slot] = 0;
    }
    this.#tidy();
  }

  save(): void {
    const { pvpData } = PlayerInfo.userData;
    if (this.kind === 'skill') pvpData.skill = this.slots.filter((id) => id > 0);
    else {
      pvpData.bd = [...this.slots];
      pvpData.zz = this.helpers.join('_');
    }
    PlayerInfo.saveUserData('userData');
  }
}

/* Texts */

export const nameOf = (kind: Kind, id: number): string => tableOf(kind)[id].name;

export const describe = (kind: Kind, id: number): string => (kind === 'skill' ? skillText(id) : techText(id));
