import { Node } from '../../engine/node.ts';
import { tween } from '../../engine/tween.ts';
import { Main } from '../../singletons.ts';
import { hideOnNextTouch } from '../../ui/tap.ts';
import { Tooltip } from '../../ui/tooltip.ts';
import type { Medal } from '../medals.ts';
import { MedalTooltip } from './medalTip.ts';
import { NAVIGATION_HEIGHT } from './pageLayout.ts';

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

  #show(card: Node, at: Node): void {
    for (const other of [this.#textTooltip, this.#medalTooltip]) other.active = other === card;
    const { y } = this.fromWorld(at.toWorld());
    const way = (at.height + card.height) / 2 + GAP;
    const floor = NAVIGATION_HEIGHT - Main.node.height / 2;
    card.y = y - way - card.height / 2 > floor ? y - way : y + way;
    this.active = true;
    card.scale = 0.9;
    tween(card).to(0.12, { scale: 1 }, 'backOut').start();
  }

  /** Shows a text below the node `at`, or above it if there is no space below. */
  showText(at: Node, title: string, text: string): void {
    this.#textTooltip.show(title, text);
    this.#show(this.#textTooltip, at);
  }

  /** Shows the bonus of a medal and the conditions for its next level. */
  showMedal(at: Node, { type, name, effect, level, share, now, next, need, kinds }: Medal): void {
    const conditions = kinds.map((kind) => ({
      text: `“${kind.name}”等级达到〔${kind.level}/${need}〕`,
      met: kind.level >= need,
    }));
    const met = conditions.filter((one) => one.met).length;
    this.#medalTooltip.show({
      type,
      name,
      share,
      locked: level === 0,
      now: `${effect}${now}`,
      next: `下一等级：${effect}${next}`,
      title: `${level > 0 ? '升级' : '解锁'}条件〔${met}/${kinds.length}〕`,
      conditions,
    });
    this.#show(this.#medalTooltip, at);
  }
}
