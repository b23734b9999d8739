import { SKILL } from '../../data/matchSkills.ts';
import type { Node } from '../../engine/node.ts';
import type { Touch } from '../../engine/touch.ts';
import { Main } from '../../singletons.ts';
import type { Input, Move } from '../core/frame.ts';
import type { Side } from '../core/side.ts';
import { TOP_LEVEL } from '../core/techs.ts';
import type { DragPicture } from './carried.ts';
import type { Fields } from './controls.ts';
import { elsewhere, loadOf, WRONG_PLACE } from './draggables.ts';
import type { Use } from './finger.ts';
import { type Refusal, refuse } from './refusal.ts';
import { sayBy } from './say.ts';

/** Ticks after an upgrade in which further taps are ignored. */
const PAUSE = 12;

export const SILENCED: Refusal = ['沉默状态，无法使用技能'];

/** Actions of the player's own buttons. Each sends an input or tells the player why that isn't possible. */
export class Moves {
  readonly #me: Side;
  readonly #fields: Fields;
  readonly #carried: DragPicture;
  readonly #play: (input: Input) => void;
  #pause = 0;

  constructor(me: Side, fields: Fields, carried: DragPicture, play: (input: Input) => void) {
    this.#me = me;
    this.#fields = fields;
    this.#carried = carried;
    this.#play = play;
  }

  tick(): void {
    if (this.#pause > 0) this.#pause--;
  }

  /* Technologies */

  tech = (id: number, button: Node): Use => ({ tapped: () => this.#raise(id, button) });

  #raise(id: number, button: Node): void {
    const { techs } = this.#me;
    if (this.#pause > 0) return;
    if (techs.level(id) >= TOP_LEVEL) sayBy(button, '该科技已满级');
    else if (techs.canRise(id)) {
      this.#play(['bdLvUp', id]);
      this.#pause = PAUSE;
    } else sayBy(button, techs.linked.includes(id) ? '无法合纵升级，银币不足' : '无法升级，银币不足');
  }

  /* Skills and cannons */

  skill = (id: number, button: Node): Use => ({
    tapped: () => this.#use(id, button),
    // A skill can't be dragged during its cooldown.
    lifted: () => this.#me.skills.cooldown(id) === 0 && this.#lift(id, button),
    dropped: (touch, back) => this.#drop(touch, back, button),
  });

  cannon = (what: 'add' | 'change', button: Node): Use => ({
    begins: () => !this.#refuses(what, button),
    tapped: () => refuse(WRONG_PLACE, button),
    lifted: () => this.#lift(what, button),
    dropped: (touch, back) => this.#drop(touch, back, button),
  });

  /** Returns whether it can't be used now, and tells the player why. */
  #refuses(index: Move['index'], button: Node): boolean {
    const why = this.#hindrance(index);
    if (why) refuse(why, button);
    return why !== undefined;
  }

  #hindrance(index: Move['index']): Refusal | undefined {
    const { silver, addPrice, changePrice, skills } = this.#me;
    if (typeof index === 'string') {
      return silver < (index === 'add' ? addPrice : changePrice) ? ['银币不足！', 0.5] : undefined;
    }
    if (skills.stepsLeft(SKILL.silence)) return SILENCED;
    return skills.cooldown(index) > 0 ? ['等待技能冷却中'] : undefined;
  }

  #use(id: number, button: Node): void {
    if (this.#refuses(id, button)) return;
    const load = loadOf(id);
    if (load) refuse(elsewhere(load), button);
    else if (id === SKILL.alliance) {
      Main.open('hezongSet', this.#me, (x, y) => this.#play(['skillUse', { index: id, pos: { x, y } }]));
    } else this.#play(['skillUse', { index: id }]);
  }

  #lift(index: Move['index'], button: Node): boolean {
    const load = loadOf(index);
    if (!load) return false;
    const { player } = load.onto === 'own' ? this.#me : this.#me.other;
    this.#carried.lift(load, this.#fields[player - 1], button);
    return true;
  }

  /** `back`: dropped on its own button. */
  #drop(touch: Touch, back: boolean, button: Node): void {
    const carried = this.#carried;
    const load = carried.load!;
    const { index } = load;
    if (back || this.#refuses(index, button)) {
      carried.flyHome();
      if (back && typeof index === 'number') refuse(elsewhere(load), button);
      return;
    }
    const { spot, cell, fits } = carried.drop(touch);
    if (!fits) refuse(load.refuses?.(cell) ?? elsewhere(load), button);
    else this.#play(['skillUse', { index, pos: load.centred ? { x: cell!.px, y: cell!.py } : spot }]);
  }
}
