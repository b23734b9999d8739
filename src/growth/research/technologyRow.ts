/*
 * Displays one technology at a time and upgrades it while its button is held. A call to show sets
 * the id and the fixed texts, and a shared update step then fills in whatever depends on the
 * player's progress. The hold handler doesn't redraw the row itself; that is left to the watcher
 * on PlayerInfo.revision.
 */
import { technologyValue } from '../../core/growth.ts';
import { researchType } from '../../data/technologies.ts';
import { Node } from '../../engine/node.ts';
import { cancelTouches } from '../../engine/touch.ts';
import { PlayerInfo } from '../../singletons.ts';
import { onHold } from '../../ui/hold.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { technologyOf, upgradeTechnology } from '../technologies.ts';
import type { Overlays } from './cannonRow.ts';
import { ROW, technologyRowLayout } from './rowLayout.ts';
import { priceText } from './texts.ts';

/** A technology in the research list. */
export class TechnologyRow extends Node {
  readonly #parts;
  /**
   * Starts at 0, so a first show(0) counts as unchanged and cancels no touches.
   */
  #id = 0;

  constructor({ levelUpEffects }: Overlays) {
    super();
    this.width = ROW.width;
    this.height = ROW.height;
    const { node, parts } = technologyRowLayout();
    this.add(node);
    this.#parts = parts;
    onHold(parts.lvUp, () => {
      if (!upgradeTechnology(this.#id)) return false;
      // Read after the upgrade, so isMaxLevel describes the level just reached.
      levelUpEffects.play(parts.icon, 1, technologyOf(this.#id).isMaxLevel);
      return true;
    });
    watchRecords(
      this,
      () => PlayerInfo.revision,
      () => this.#update(),
    );
  }

  /** Shows the technology with this id. */
  show(id: number): void {
    // The list reuses rows: a held upgrade button must not continue with another technology.
    if (id !== this.#id) cancelTouches(this);
    // Must be set before #update, which looks up the texts, level and cost by this id.
    this.#id = id;
    const { name, desc } = researchType[id];
    this.#parts.icon.picture = `technology/${id}`;
    this.#parts.name.text = name;
    this.#parts.desc.text = desc;
    this.#update();
  }

  #update(): void {
    const { descUnit, unit } = researchType[this.#id];
    const { level, cost, isMaxLevel, locked } = technologyOf(this.#id);
    const parts = this.#parts;
    // The maximum level takes precedence over the lock, and it also blanks the price below.
    if (isMaxLevel) parts.level.text = '已满级';
    else parts.level.text = locked ? '未解锁' : `等级${level}`;
    parts.value.text = `当前${descUnit}${technologyValue(this.#id, level)}${unit}`;
    parts.cost.text = isMaxLevel ? '' : priceText('需要钻石：', { kind: 'diamond', num: cost });
    // Only grey, not disabled: a tap shows the reason.
    parts.lvUp.colour = isMaxLevel || locked ? 'grey' : 'green';
  }
}
