import { tip } from '../../core/tip.ts';
import { eachTick } from '../../engine/component.ts';
import { Node } from '../../engine/node.ts';
import { tween } from '../../engine/tween.ts';
import { GameAudio, Guide, Main, PlayerInfo } from '../../singletons.ts';
import { FullScreenWindow, type ScreenArea } from '../../ui/fullScreenWindow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { hasHelpers, lockTextOf } from '../play/slots.ts';
import { compose, fragmentsOf, idsOf, type Kind, Loadout } from './loadout.ts';
import { type LoadoutParts, loadoutLayout, SIGN_SIZE } from './loadoutLayout.ts';
import { type LoadoutAction, showCells, showDescription } from './showLoadout.ts';
import { openSlotChooser } from './slotChooser.ts';

/** Plays the effects for a skill or technology that was made of fragments. */
function celebrate({ lights, sign }: LoadoutParts): void {
  GameAudio?.playEff('shengxing');
  lights.flash(0, 0);
  tween(sign)
    .to(0.1, { scale: 1.3 * SIGN_SIZE }, 'quadOut')
    .to(0.2, { scale: SIGN_SIZE }, 'sineInOut')
    .start();
}

/** The editor for the skills or technologies of the next match. */
class LoadoutEditor {
  readonly window: FullScreenWindow;
  readonly #loadout: Loadout;
  readonly #hasHelperSlots: boolean;
  readonly #content = new Node('editSkill');
  /** Set when the window first knows the size of the screen, before anything is shown. */
  #parts!: LoadoutParts;
  /** The chosen skill or technology, or 0. */
  #chosen = 0;
  /** Whether `#chosen` was tapped in a slot. Then it is deselected when the slot is emptied. */
  #isChosenInSlot = false;

  constructor(kind: Kind) {
    this.#loadout = new Loadout(kind);
    this.#hasHelperSlots = kind === 'tech' && hasHelpers();
    this.window = new FullScreenWindow(this.#content, (space) => this.#createLayout(space));
    // The number of fragments can change while the editor is open.
    watchRecords(
      this.window,
      () => PlayerInfo.revision,
      () => this.#show(),
    );
    // Tutorials point at entries at the top of the list.
    eachTick(this.window, () => {
      if (Guide?.lesson) this.#parts.stock.offset = 0;
    });
  }

  /** Replaces the whole layout, because it depends on the size of the screen. */
  #createLayout(space: ScreenArea): void {
    for (const old of [...this.#content.children]) old.destroy();
    const { kind } = this.#loadout;
    const tapped = (index: number) => this.#choose(idsOf(kind)[index]);
    const { node, parts } = loadoutLayout({ kind, hasHelperSlots: this.#hasHelperSlots, space, tapped });
    this.#content.add(node);
    this.#parts = parts;
    onTap(parts.closeBtn, () => this.window.close());
    parts.foot.main.tapped = () => {
      this.#loadout.save();
      this.window.close();
    };
    parts.foot.second.tapped = () => Main.open('zhanbu', 'pvp');
    this.#show();
  }

  #show(): void {
    showCells(this.#parts, this.#loadout, this.#chosen, {
      choose: (id) => this.#choose(id, true),
      remove: (id) => this.#remove(id),
    });
    showDescription(this.#parts, this.#loadout, this.#chosen, this.#actions());
  }

  /** Returns the actions for the chosen skill or technology. There are two if a technology can also be a helper. */
  #actions(): LoadoutAction[] {
    const chosen = this.#chosen;
    if (!chosen) return [{ text: '未选择' }];
    const { kind, slots, helpers } = this.#loadout;
    const fragments = fragmentsOf(kind, chosen);
    if (fragments) {
      return [{ text: '合成', run: fragments[0] < fragments[1] ? undefined : () => this.#composeChosen() }];
    }
    const remove = { text: '卸下', run: () => this.#remove(chosen) };
    const main = slots.includes(chosen) ? remove : { text: '装备', run: () => this.#equip() };
    if (this.#hasHelperSlots) {
      return [main, helpers.includes(chosen) ? remove : { text: '助战', run: () => this.#equipAsHelper() }];
    }
    const isFull = main !== remove && this.#loadout.isFull;
    return [isFull ? { text: `${kind === 'skill' ? '技能' : '科技'}已满` } : main];
  }

  /* Player actions */

  #choose(id: number, fromSlot = false): void {
    this.#chosen = id;
    this.#isChosenInSlot = fromSlot;
    this.#show();
  }

  #remove(id: number): void {
    this.#loadout.remove(id);
    if (this.#isChosenInSlot && id === this.#chosen) this.#chosen = 0;
    this.#show();
  }

  #equip(): void {
    const loadout = this.#loadout;
    if (this.#hasHelperSlots) {
      this.#chooseSlot('装备', loadout.slots, (slot) => loadout.equip(this.#chosen, slot));
      return;
    }
    loadout.equip(this.#chosen);
    this.#show();
  }

  #equipAsHelper(): void {
    const loadout = this.#loadout;
    const open = loadout.helpers.filter((_, slot) => !lockTextOf('helper', slot));
    if (open.length > 1) {
      this.#chooseSlot('助战', open, (slot) => loadout.equipAsHelper(this.#chosen, slot));
      return;
    }
    loadout.equipAsHelper(this.#chosen, 0);
    this.#show();
  }

  /** Asks the player for a slot, and calls `put` unless they cancel. `contents` is what the slots contain now. */
  #chooseSlot(what: string, contents: readonly number[], put: (slot: number) => void): void {
    const closed = (slot?: number) => {
      if (slot !== undefined) put(slot);
      this.#show();
    };
    this.#content.add(openSlotChooser(`请选择${what}位置`, contents, closed));
  }

  #composeChosen(): void {
    if (!compose(this.#loadout.kind, this.#chosen)) return;
    tip('合成成功！');
    celebrate(this.#parts);
  }
}

/**
 * Opens the editor for the skills or technologies of the next match. Only "保存" saves the choice, but fragments are
 * combined at once.
 */
export const editSkill = (kind: Kind): GameWindow => new LoadoutEditor(kind).window;
