import { tip } from '../../core/tip.ts';
import { eachTick } from '../../engine/component.ts';
import { Node } from '../../engine/node.ts';
import { tween } from '../../engine/tween.ts';
import { GameAudio, Guide, Main, PlayerInfo } from '../../singletons.ts';
import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { onTap } from '../../ui/tap.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { hasHelpers, lockOf } from '../play/slots.ts';
import { compose, fragmentsOf, idsOf, type Kind, Loadout } from './loadout.ts';
import { type LoadoutParts, loadoutLayout, SIGN_SIZE } from './loadoutLayout.ts';
import { type Offer, showCells, showChosenOne } from './showLoadout.ts';
import { askSlot } from './slotChooser.ts';

/**
 * Opens the editor for the skills or technologies of the next match. Only "保存" saves the choice, but fragments are
 * combined at once.
 */
export function editSkill(kind: Kind): GameWindow {
  const loadout = new Loadout(kind);
  const { slots, helpers } = loadout;
  const assists = kind === 'tech' && hasHelpers();
  const content = new Node('editSkill');
  let parts: LoadoutParts;
  let chosen = 0;
  /** Whether `chosen` was tapped in a slot. Then it is deselected when the slot is emptied. */
  let inSlot = false;

  const show = () => {
    showCells(parts, loadout, chosen, { choose: (id) => choose(id, true), takeOut });
    showChosenOne(parts, loadout, chosen, offers());
  };
  const choose = (id: number, fromSlot = false) => {
    chosen = id;
    inSlot = fromSlot;
    show();
  };
  const takeOut = (id: number) => {
    loadout.takeOut(id);
    if (inSlot && id === chosen) chosen = 0;
    show();
  };
  const ask = (what: string, taken: readonly number[], put: (slot: number) => void) => {
    const answer = (slot?: number) => {
      if (slot !== undefined) put(slot);
      show();
    };
    content.add(askSlot(`请选择${what}位置`, taken, answer));
  };

  const equip = () => {
    if (assists) return ask('装备', slots, (slot) => loadout.equip(chosen, slot));
    loadout.equip(chosen);
    show();
  };
  const help = () => {
    const open = helpers.filter((_, slot) => !lockOf('helper', slot));
    if (open.length > 1) return ask('助战', open, (slot) => loadout.help(chosen, slot));
    loadout.help(chosen, 0);
    show();
  };
  const composeIt = () => {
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
  const offers = (): Offer[] => {
    if (!chosen) return [{ text: '未选择' }];
    const fragments = fragmentsOf(kind, chosen);
    if (fragments) return [{ text: '合成', act: fragments[0] < fragments[1] ? undefined : composeIt }];
    const out = { text: '卸下', act: () => takeOut(chosen) };
    const main = slots.includes(chosen) ? out : { text: '装备', act: equip };
    if (assists) return [main, helpers.includes(chosen) ? out : { text: '助战', act: help }];
    const full = main !== out && loadout.full;
    return [full ? { text: `${kind === 'skill' ? '技能' : '科技'}已满` } : main];
  };

  const room = new FullScreenWindow(content, (space) => {
    for (const old of [...content.children]) old.destroy();
    const layout = loadoutLayout({ kind, assists, space, tapped: (index) => choose(idsOf(kind)[index]) });
    content.add(layout.node);
    parts = layout.parts;
    onTap(parts.closeBtn, () => room.close());
    parts.foot.main.tapped = () => {
      loadout.keep();
      room.close();
    };
    parts.foot.second.tapped = () => Main.open('zhanbu', 'pvp');
    show();
  });
  // The number of fragments can change while the editor is open.
  watchRecords(room, () => PlayerInfo.revision, show);
  // Tutorials point at entries at the top of the list.
  eachTick(room, () => {
    if (Guide?.lesson) parts.stock.offset = 0;
  });
  return room;
}
