import { tip } from '../../core/tip.ts';
import { eachTick } from '../../engine/component.ts';
import { Node } from '../../engine/node.ts';
import { tween } from '../../engine/tween.ts';
import { GameAudio, Guide, Main, PlayerInfo } from '../../singletons.ts';
import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { hasHelpers, lockTextOf } from '../play/slots.ts';
import { compose, fragmentsOf, idsOf, type Kind, Loadout } from './loadout.ts';
import { type LoadoutParts, loadoutLayout, SIGN_SIZE } from './loadoutLayout.ts';
import { type LoadoutAction, showCells, showChosenOne } from './showLoadout.ts';
import { openSlotChooser } from './slotChooser.ts';

/**
 * Opens the editor for the skills or technologies of the next match. Only "保存" saves the choice, but fragments are
 * combined at once.
 */
export function editSkill(kind: Kind): GameWindow {
  const loadout = new Loadout(kind);
  const { slots, helpers } = loadout;
  const hasHelperSlots = kind === 'tech' && hasHelpers();
  const content = new Node('editSkill');
  let parts: LoadoutParts;
  let chosen = 0;
  /** Whether `chosen` was tapped in a slot. Then it is deselected when the slot is emptied. */
  let isChosenInSlot = false;

  const show = () => {
    showCells(parts, loadout, chosen, { choose: (id) => choose(id, true), remove });
    showChosenOne(parts, loadout, chosen, actions());
  };
  const choose = (id: number, fromSlot = false) => {
    chosen = id;
    isChosenInSlot = fromSlot;
    show();
  };
  const remove = (id: number) => {
    loadout.remove(id);
    if (isChosenInSlot && id === chosen) chosen = 0;
    show();
  };
  const chooseSlot = (what: string, taken: readonly number[], put: (slot: number) => void) => {
    const answer = (slot?: number) => {
      if (slot !== undefined) put(slot);
      show();
    };
    content.add(openSlotChooser(`请选择${what}位置`, taken, answer));
  };

  const equip = () => {
    if (hasHelperSlots) return chooseSlot('装备', slots, (slot) => loadout.equip(chosen, slot));
    loadout.equip(chosen);
    show();
  };
  const equipAsHelper = () => {
    const open = helpers.filter((_, slot) => !lockTextOf('helper', slot));
    if (open.length > 1) return chooseSlot('助战', open, (slot) => loadout.equipAsHelper(chosen, slot));
    loadout.equipAsHelper(chosen, 0);
    show();
  };
  const composeChosen = () => {
    if (!compose(kind, chosen)) return;
    tip('合成成功！');
    GameAudio?.playEff('shengxing');
    parts.lights.flash(0, 0);
    tween(parts.sign)
      .to(0.1, { scale: 1.3 * SIGN_SIZE }, 'quadOut')
      .to(0.2, { scale: SIGN_SIZE }, 'sineInOut')
      .start();
  };

  /** Returns the actions for the chosen one. There are two if a technology can also be a helper. */
  const actions = (): LoadoutAction[] => {
    if (!chosen) return [{ text: '未选择' }];
    const fragments = fragmentsOf(kind, chosen);
    if (fragments) return [{ text: '合成', run: fragments[0] < fragments[1] ? undefined : composeChosen }];
    const out = { text: '卸下', run: () => remove(chosen) };
    const main = slots.includes(chosen) ? out : { text: '装备', run: equip };
    if (hasHelperSlots) return [main, helpers.includes(chosen) ? out : { text: '助战', run: equipAsHelper }];
    const full = main !== out && loadout.isFull;
    return [full ? { text: `${kind === 'skill' ? '技能' : '科技'}已满` } : main];
  };

  const window = new FullScreenWindow(content, (space) => {
    for (const old of [...content.children]) old.destroy();
    const layout = loadoutLayout({ kind, hasHelperSlots, space, tapped: (index) => choose(idsOf(kind)[index]) });
    content.add(layout.node);
    parts = layout.parts;
    onTap(parts.closeBtn, () => window.close());
    parts.foot.main.tapped = () => {
      loadout.save();
      window.close();
    };
    parts.foot.second.tapped = () => Main.open('zhanbu', 'pvp');
    show();
  });
  // The number of fragments can change while the editor is open.
  watchRecords(window, () => PlayerInfo.revision, show);
  // Tutorials point at entries at the top of the list.
  eachTick(window, () => {
    if (Guide?.lesson) parts.stock.offset = 0;
  });
  return window;
}
