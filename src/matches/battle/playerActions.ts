import { SKILL } from '../../data/matchSkills.ts';
import type { Node } from '../../engine/node.ts';
import type { Touch } from '../../engine/touch.ts';
import { Main } from '../../singletons.ts';
import type { Input, SkillUse } from '../core/frame.ts';
import type { Side } from '../core/side.ts';
import { MAX_TECH_LEVEL } from '../core/techs.ts';
import type { ButtonHandlers } from './buttonGestures.ts';
import type { Fields } from './controls.ts';
import { draggableOf, WRONG_PLACE, wrongFieldRefusal } from './draggables.ts';
import type { DragPicture } from './dragPicture.ts';
import { showMessageAt } from './messages.ts';
import { type Refusal, showRefusal } from './refusal.ts';

/** Ticks after an upgrade in which further taps are ignored. */
const UPGRADE_PAUSE = 12;

export const SILENCED: Refusal = ['沉默状态，无法使用技能'];

/** Actions of the player's own buttons. Each sends an input or tells the player why that isn't possible. */
export class PlayerActions {
  readonly #me: Side;
  readonly #fields: Fields;
  readonly #dragPicture: DragPicture;
  readonly #send: (input: Input) => void;
  #pause = 0;

  constructor(me: Side, fields: Fields, dragPicture: DragPicture, send: (input: Input) => void) {
    this.#me = me;
    this.#fields = fields;
    this.#dragPicture = dragPicture;
    this.#send = send;
  }

  tick(): void {
    if (this.#pause > 0) this.#pause--;
  }

  /* Technologies */

  techHandlers = (id: number, button: Node): ButtonHandlers => ({ tapped: () => this.#upgrade(id, button) });

  #upgrade(id: number, button: Node): void {
    const { techs } = this.#me;
    if (this.#pause > 0) return;
    if (techs.level(id) >= MAX_TECH_LEVEL) showMessageAt(button, '该科技已满级');
    else if (techs.canUpgrade(id)) {
      this.#send(['bdLvUp', id]);
      this.#pause = UPGRADE_PAUSE;
    } else showMessageAt(button, techs.linked.includes(id) ? '无法合纵升级，银币不足' : '无法升级，银币不足');
  }

  /* Skills and cannons */

  skillHandlers = (id: number, button: Node): ButtonHandlers => ({
    tapped: () => this.#useSkill(id, button),
    // A skill can't be dragged during its cooldown.
    dragStarted: () => this.#me.skills.cooldown(id) === 0 && this.#startDrag(id, button),
    dropped: (touch, isOnButton) => this.#drop(touch, isOnButton, button),
  });

  cannonHandlers = (what: 'add' | 'change', button: Node): ButtonHandlers => ({
    pressed: () => !this.#refuses(what, button),
    tapped: () => showRefusal(WRONG_PLACE, button),
    dragStarted: () => this.#startDrag(what, button),
    dropped: (touch, isOnButton) => this.#drop(touch, isOnButton, button),
  });

  /** Returns whether this skill or purchase isn't possible now, and tells the player why. */
  #refuses(index: SkillUse['index'], button: Node): boolean {
    const refusal = this.#refusalFor(index);
    if (refusal) showRefusal(refusal, button);
    return refusal !== undefined;
  }

  #refusalFor(index: SkillUse['index']): Refusal | undefined {
    const { silver, addPrice, changePrice, skills } = this.#me;
    if (typeof index === 'string') {
      return silver < (index === 'add' ? addPrice : changePrice) ? ['银币不足！', 0.5] : undefined;
    }
    if (skills.stepsLeft(SKILL.silence)) return SILENCED;
    return skills.cooldown(index) > 0 ? ['等待技能冷却中'] : undefined;
  }

  #useSkill(id: number, button: Node): void {
    if (this.#refuses(id, button)) return;
    const draggable = draggableOf(id);
    if (draggable) showRefusal(wrongFieldRefusal(draggable), button);
    else if (id === SKILL.alliance) {
      Main.open('hezongSet', this.#me, (x, y) => this.#send(['skillUse', { index: id, pos: { x, y } }]));
    } else this.#send(['skillUse', { index: id }]);
  }

  #startDrag(index: SkillUse['index'], button: Node): boolean {
    const draggable = draggableOf(index);
    if (!draggable) return false;
    const { player } = draggable.target === 'own' ? this.#me : this.#me.other;
    this.#dragPicture.start(draggable, this.#fields[player - 1], button);
    return true;
  }

  /** `isOnButton`: dropped on its own button. */
  #drop(touch: Touch, isOnButton: boolean, button: Node): void {
    const dragPicture = this.#dragPicture;
    const content = dragPicture.content!;
    const { index } = content;
    if (isOnButton || this.#refuses(index, button)) {
      dragPicture.returnToButton();
      if (isOnButton && typeof index === 'number') showRefusal(wrongFieldRefusal(content), button);
      return;
    }
    const { spot, cell, isAllowed } = dragPicture.drop(touch);
    if (!isAllowed) showRefusal(content.refusalAt?.(cell) ?? wrongFieldRefusal(content), button);
    else this.#send(['skillUse', { index, pos: content.isCentred ? { x: cell!.px, y: cell!.py } : spot }]);
  }
}
