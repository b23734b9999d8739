import { type B64TagNum, decodeTagNum } from '../../core/encoding.ts';
import { matchLevel } from '../../core/matchLevel.ts';
import {
  type MatchSkill,
  type MatchTech,
  matchSkills,
  matchTechs,
  skillText,
  techText,
} from '../../data/matchSkills.ts';
import { Global, PlayerInfo } from '../../singletons.ts';
import { helpersOf, SKILL_SLOTS, TECH_SLOTS } from '../core/entry.ts';
import { myEntry } from '../play/me.ts';

export type Kind = 'skill' | 'tech';
export type SlotKind = Kind | 'helper';

/** From which level on each slot is open. */
const OPEN_FROM: Readonly<Record<SlotKind, readonly number[]>> = {
  skill: [1, 1, 1, 50],
  tech: [1, 1, 10, 20, 30, 40],
  helper: [50, 60, 70, 80, 90, 100],
};
/** The last slot for skills is there only in the edition with levels for money. */
const PAID_SLOT = 3;

export const hasHelpers = (): boolean => matchLevel() >= OPEN_FROM.helper[0];

/** What a slot says while it is locked. */
export function lockOf(kind: SlotKind, slot: number): string {
  if (kind === 'skill' && slot === PAID_SLOT && !Global.payGame) return '视频版本\n暂未开放';
  const level = OPEN_FROM[kind][slot];
  return matchLevel() < level ? `${level}级\n解锁` : '';
}

const openSlots = (kind: SlotKind): number => OPEN_FROM[kind].filter((_, slot) => !lockOf(kind, slot)).length;

/* What the player owns */

const tableOf = (kind: Kind): Readonly<Record<number, MatchSkill | MatchTech>> =>
  kind === 'skill' ? matchSkills : matchTechs;

export const idsOf = (kind: Kind): number[] => Object.keys(tableOf(kind)).map(Number);

function owned(kind: Kind): { have: number[]; pieces: Record<string, B64TagNum> } {
  const { skillHave, skillSuip, bdHave, bdSuip } = PlayerInfo.userData.pvpData;
  return kind === 'skill' ? { have: skillHave, pieces: skillSuip } : { have: bdHave, pieces: bdSuip };
}

/** Fragments of what is still to be won: how many there are, and how many it takes. */
export function fragmentsOf(kind: Kind, id: number): [has: number, needs: number] | undefined {
  const { fragments } = tableOf(kind)[id];
  const { have, pieces } = owned(kind);
  return !fragments || have.includes(id) ? undefined : [decodeTagNum(pieces[id]), fragments];
}

/** Makes a skill or technology of its fragments; those too many are gone. */
export function compose(kind: Kind, id: number): boolean {
  const [has, needs] = fragmentsOf(kind, id) ?? [0, 1];
  if (has < needs) return false;
  const { have, pieces } = owned(kind);
  have.push(id);
  delete pieces[id];
  PlayerInfo.saveUserData('userData');
  return true;
}

/* What goes into the next match */

/** The player's choice while he makes it: 0 in an empty slot. The record learns of it when he keeps it. */
export class Loadout {
  readonly kind: Kind;
  readonly slots: number[];
  /** Technologies that ride along. */
  readonly helpers: number[];

  constructor(kind: Kind) {
    this.kind = kind;
    const { skill, bd, zz } = myEntry();
    const saved = kind === 'skill' ? skill : bd;
    this.slots = Array.from({ length: kind === 'skill' ? SKILL_SLOTS : TECH_SLOTS }, (_, slot) =>
      lockOf(kind, slot) ? 0 : (saved[slot] ?? 0),
    );
    this.helpers = helpersOf(zz).map((id, slot) => (lockOf('helper', slot) ? 0 : id));
    this.#tidy();
  }

  /** Skills leave no gaps, and nobody helps himself. */
  #tidy(): void {
    const { slots, helpers } = this;
    if (this.kind === 'skill') slots.sort((a, b) => Number(a === 0) - Number(b === 0));
    for (const [slot, id] of helpers.entries()) if (slots.includes(id)) helpers[slot] = 0;
  }

  get full(): boolean {
    return this.slots.slice(0, openSlots(this.kind)).every((id) => id > 0);
  }

  /** Into the first free slot, or in place of what is in that one. */
  equip(id: number, slot = this.slots.indexOf(0)): void {
    if (slot < 0 || lockOf(this.kind, slot)) return;
    this.slots[slot] = id;
    this.#tidy();
  }

  help(id: number, slot: number): void {
    if (lockOf('helper', slot)) return;
    this.takeOut(id);
    this.helpers[slot] = id;
  }

  takeOut(id: number): void {
    for (const list of [this.slots, this.helpers]) {
      const slot = list.indexOf(id);
      if (slot >= 0) list[slot] = 0;
    }
    this.#tidy();
  }

  keep(): void {
    const { pvpData } = PlayerInfo.userData;
    if (this.kind === 'skill') pvpData.skill = this.slots.filter((id) => id > 0);
    else {
      pvpData.bd = [...this.slots];
      pvpData.zz = this.helpers.join('_');
    }
    PlayerInfo.saveUserData('userData');
  }
}

/* In words */

export const nameOf = (kind: Kind, id: number): string => tableOf(kind)[id].name;

export const describe = (kind: Kind, id: number): string => (kind === 'skill' ? skillText(id) : techText(id));
