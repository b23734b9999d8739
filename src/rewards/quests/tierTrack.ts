import { Label } from '../../engine/label.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { onColour } from '../../ui/style.ts';
import { TIERS } from './questRules.ts';

/** Distance between two tiers on the bar. The last tier is at its end. */
const STEP = 100;
const LENGTH = 526;
const xOf = (tier: number): number => (tier === TIERS.length - 1 ? LENGTH : STEP * (tier + 1)) - LENGTH / 2;

/** Returns the width of the fill, which grows evenly between two tiers. */
function widthFor(done: number): number {
  const reached = TIERS.filter(({ quests }) => done >= quests).length;
  if (reached === TIERS.length) return LENGTH;
  const previous = TIERS[reached - 1]?.quests ?? 0;
  return STEP * (reached + (done - previous) / (TIERS[reached].quests - previous));
}

/** Progress bar for the quests of today, with the damage bonus of each tier. */
export class TierTrack extends Node {
  readonly #fill = new Sprite('ui/bar-yellow', 'barSp');
  readonly #marks: readonly { bonusLabel: Label; check: Sprite }[];

  constructor() {
    super();
    const background = this.add(new Sprite('ui/bar'));
    background.width = LENGTH + 8;
    background.height = 34;
    this.add(this.#fill);
    this.#fill.anchorX = 0;
    this.#fill.x = -LENGTH / 2;
    this.#fill.height = 26;
    this.#marks = TIERS.map(({ quests, bonus }, tier) => {
      const medal = this.add(new Sprite('ui/medal'));
      medal.x = xOf(tier);
      medal.width = 70;
      medal.height = 70;
      medal.add(new Label(quests, onColour(24))).y = -46;
      const check = medal.add(new Sprite('ui/check'));
      check.scale = 1.3;
      return { bonusLabel: medal.add(new Label(`+${100 * bonus}%`, onColour(25))), check };
    });
  }

  show(done: number): void {
    this.#fill.width = widthFor(done);
    this.#fill.active = done > 0;
    this.#marks.forEach(({ bonusLabel, check }, tier) => {
      check.active = done >= TIERS[tier].quests;
      bonusLabel.active = !check.active;
    });
  }
}
