import { Node } from '../../engine/node.ts';
import { tween } from '../../engine/tween.ts';
import { Main } from '../../singletons.ts';
import { hideOnNextTouch } from '../../ui/tap.ts';
import { Tooltip } from '../../ui/tooltip.ts';
import type { Medal } from '../medals.ts';
import { MedalTooltip } from './medalTooltip.ts';
import { NAVIGATION_HEIGHT } from './researchLayout.ts';

const GAP = 8;

/** Tooltips of the research and star cannon screens, one at a time. The next touch closes it and still takes effect. */
export class Tooltips extends Node {
  readonly #textTooltip = this.add(new Tooltip());
  readonly #medalTooltip = this.add(new MedalTooltip());

  constructor() {
    super('tips');
    this.active = false;
    hideOnNextTouch(this);
  }

  /** Shows a tooltip below the node `target`, or above it if there is no space below. */
  #show(tooltip: Node, target: Node): void {
    for (const other of [this.#textTooltip, this.#medalTooltip]) other.active = other === tooltip;
    const { y } = this.fromWorld(target.toWorld());
    const distance = (target.height + tooltip.height) / 2 + GAP;
    const lowestY = NAVIGATION_HEIGHT - Main.node.height / 2;
    const fitsBelow = y - distance - tooltip.height / 2 > lowestY;
    tooltip.y = fitsBelow ? y - distance : y + distance;
    this.active = true;
    tooltip.scale = 0.9;
    tween(tooltip).to(0.12, { scale: 1 }, 'backOut').start();
  }

  showText(target: Node, title: string, text: string): void {
    this.#textTooltip.show(title, text);
    this.#show(this.#textTooltip, target);
  }

  /** Shows the bonus of a medal and the conditions for its next level. */
  showMedal(target: Node, medal: Medal): void {
    const { type, name, effect, level, share, bonus, nextBonus, neededLevel, cannons } = medal;
    const conditions = cannons.map((cannon) => ({
      text: `“${cannon.name}”等级达到〔${cannon.level}/${neededLevel}〕`,
      met: cannon.level >= neededLevel,
    }));
    const metCount = conditions.filter(({ met }) => met).length;
    this.#medalTooltip.show({
      type,
      name,
      share,
      locked: level === 0,
      now: `${effect}${bonus}`,
      next: `下一等级：${effect}${nextBonus}`,
      title: `${level > 0 ? '升级' : '解锁'}条件〔${metCount}/${conditions.length}〕`,
      conditions,
    });
    this.#show(this.#medalTooltip, target);
  }
}
