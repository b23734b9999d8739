/*
 * Links a side's simulation state to its buttons by slot index: slot n of the skills or
 * technologies drives button n of the matching list. What is set once, such as skill names and
 * helper shares, happens in the constructor; cooldowns, levels and prices are read again on each
 * update. The lookups by id go through the same slots, and the effects for a used skill or an
 * upgrade build on them.
 */
import { percent } from '../../core/percent.ts';
import { matchSkills, SKILL } from '../../data/matchSkills.ts';
import { SECOND } from '../core/constants.ts';
import type { Side } from '../core/side.ts';
import { MAX_TECH_LEVEL } from '../core/techs.ts';
import { pop, shine } from './buttonEffects.ts';
import type { SkillButton } from './skillButton.ts';
import type { TechButton } from './techButton.ts';

/** Keeps the skill and technology buttons of a side up to date. */
export class SideButtons {
  readonly side: Side;
  readonly skills: readonly SkillButton[];
  readonly techs: readonly TechButton[];
  readonly helpers: readonly TechButton[];
  readonly #shares: string[] = [];

  constructor(
    side: Side,
    skills: readonly SkillButton[],
    techs: readonly TechButton[],
    helpers: readonly TechButton[],
  ) {
    this.side = side;
    this.skills = skills;
    this.techs = techs;
    this.helpers = helpers;
    skills.forEach((button, slot) => {
      const id = side.skills.slots[slot];
      button.show(id, matchSkills[id]?.name);
    });
    side.techs.helpers.forEach((id, slot) => {
      // Read only once, so a share that changed later would not appear. The index is the helper's
      // slot, which `#showTechs` relies on.
      this.#shares.push(percent(side.techs.share(id)));
      helpers[slot].active = id > 0;
    });
  }

  /** Called once per tick. */
  update(): void {
    this.#showSkills();
    this.#showTechs();
  }

  #showSkills(): void {
    const { skills } = this.side;
    const silenced = skills.stepsLeft(SKILL.silence) > 0;
    for (let slot = 0; slot < skills.slots.length; slot++) {
      const id = skills.slots[slot];
      const button = this.skills[slot];
      const cooldown = skills.cooldown(id);
      // Has to come before `showCooldown`, while the button still has the state from the last
      // update; this way it pops once, when the cooldown ends.
      if (cooldown === 0 && button.isCoolingDown) pop(button, 1.12);
      // Rounded up, so 1.2 seconds left shows as 2, and 0 appears only when the skill is ready.
      button.showCooldown(cooldown / skills.fullCooldown(id), Math.ceil(cooldown / SECOND));
      button.silenced = silenced;
    }
  }

  #showTechs(): void {
    const { techs } = this.side;
    for (let slot = 0; slot < techs.slots.length; slot++) {
      const id = techs.slots[slot];
      const button = this.techs[slot];
      if (!id) {
        button.show(undefined);
        continue;
      }
      const level = techs.level(id);
      button.show(id, level, level < MAX_TECH_LEVEL ? techs.price(id) : '');
      button.isAffordable = techs.canUpgrade(id);
      button.linked = techs.linked.includes(id);
      // The helper gets the level of the technology in the same slot, not one of its own.
      this.helpers[slot].show(techs.helpers[slot], level, this.#shares[slot]);
    }
  }

  skillButton(id: number): SkillButton {
    // The id must be in a slot: otherwise `indexOf` gives -1 and the result is undefined, despite
    // the return type.
    return this.skills[this.side.skills.slots.indexOf(id)];
  }

  techButton(id: number): TechButton {
    return this.techs[this.side.techs.slots.indexOf(id)];
  }

  showSkillUsed(skill: number): void {
    shine(this.skillButton(skill), 'fx/flash');
  }

  showUpgrade(tech: number): void {
    const button = this.techButton(tech);
    pop(button, 1.15);
    shine(button, 'fx/star');
  }
}
