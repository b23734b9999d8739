import { skillDesc, skillName } from '../../data/skillTexts.ts';
import { Node } from '../../engine/node.ts';
import { cancelTouches } from '../../engine/touch.ts';
import { Main, PlayerInfo } from '../../singletons.ts';
import { onHold } from '../../ui/hold.ts';
import { kindLook } from '../../ui/pieceView.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { isMilestone, levelOf, milestonesOf, priceOf, statsOf, upgradeCannon } from './cannonLevels.ts';
import type { LevelUpEffects } from './levelUpEffects.ts';
import { CANNON_SCALE, cannonRowLayout, lockedRowLayout, ROW } from './rowLayout.ts';
import { priceText, showDamage } from './texts.ts';
import type { Tooltips } from './tooltips.ts';

/** Overlays above the rows, shared by all of them. */
export interface Overlays {
  levelUpEffects: LevelUpEffects;
  tooltips: Tooltips;
}

/** Highlights a value on the dark background of tooltips. */
const highlight = (text: string | number): string => `<color=#88FF67>${text}</c>`;

/** Y position of the details button, which is below the skill icon if the cannon has a skill. */
const DETAILS_Y = { withSkill: -35, withoutSkill: 40 };

/** An ordinary cannon in the research list. A cannon that the player has never owned is shown as locked. */
export class CannonRow extends Node {
  readonly #owned = cannonRowLayout();
  readonly #locked = lockedRowLayout();
  #id = 0;

  constructor({ levelUpEffects, tooltips }: Overlays) {
    super();
    this.width = ROW.width;
    this.height = ROW.height;
    this.add(this.#owned.node);
    this.add(this.#locked.node);
    const { cannon, attr, skill, details, lvUp } = this.#owned.parts;
    onHold(lvUp, () => {
      if (!upgradeCannon(this.#id)) return false;
      levelUpEffects.play(cannon, CANNON_SCALE, isMilestone(levelOf(this.#id) + 1));
      return true;
    });
    onTap(attr, () => this.#explainMilestone(tooltips));
    skill.tapped = () => {
      const number = Number(Main.getAttrById(this.#id)!.skill);
      tooltips.showText(this, skillName(number), skillDesc(number, false));
    };
    details.tapped = () => Main.open('normalDetails', this.#id);
    watchRecords(
      this,
      () => PlayerInfo.revision,
      () => this.#update(),
    );
  }

  /** Shows the cannon with this id. */
  show(id: number): void {
    // The list reuses rows: a held upgrade button must not continue with another cannon.
    if (id !== this.#id) cancelTouches(this);
    this.#id = id;
    const { name, skill } = Main.getAttrById(id)!;
    const look = kindLook(id);
    const { parts } = this.#owned;
    parts.cannon.show(look);
    parts.name.text = name;
    parts.skill.active = skill !== '';
    parts.skill.show(`skill/${skill || 'none'}`);
    parts.details.y = skill ? DETAILS_Y.withSkill : DETAILS_Y.withoutSkill;
    this.#locked.parts.cannon.show(look);
    this.#locked.parts.cannon.mark = 'dark';
    this.#update();
  }

  #update(): void {
    const level = levelOf(this.#id);
    this.#owned.node.active = level >= 0;
    this.#locked.node.active = level < 0;
    if (level < 0) return;
    const { parts } = this.#owned;
    parts.level.text = `等级${level + 1}`;
    showDamage(parts.damage, parts.gain, statsOf(this.#id));
    parts.milestone.text = milestonesOf(level + 1).last;
    parts.cost.text = priceText('需要金币：', { kind: 'gold', num: priceOf(this.#id) });
  }

  #explainMilestone(tooltips: Tooltips): void {
    const level = levelOf(this.#id);
    const { next, damage } = milestonesOf(level + 1);
    const current = `提升攻击力${highlight(`${Main.getPaoLvDamage(level)}%`)}`;
    const upcoming = `达到等级${highlight(next)}可提升攻击力${highlight(`${damage}%`)}`;
    tooltips.showText(this, '下一等级', `${current}\n${upcoming}`);
  }
}
