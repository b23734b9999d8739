/*
 * Lets the player try pedestals on the displayed cannon before paying for one. The choice is held
 * in `selected` and reaches the record only through `choosePedestal`; `update` redraws the
 * preview, the marks and the price from both.
 */
import { decodeNum } from '../../core/encoding.ts';
import { tip } from '../../core/tip.ts';
import { PlayerInfo } from '../../singletons.ts';
import { pedestalLayout } from './pedestalLayout.ts';
import type { StarCannonPage, StarCannonScreen } from './starCannonScreen.ts';
import { choosePedestal, PEDESTAL_PRICE } from './talentAndPedestal.ts';

/** Creates the pedestal page. The cannon previews the selected pedestal; the player pays when they confirm. */
export function pedestalPage(screen: StarCannonScreen): StarCannonPage {
  const { node, parts } = pedestalLayout();
  const { choices } = parts;
  /** Index of the selected choice; 0 means no pedestal. */
  let selected = (screen.detail.dz ?? -1) + 1;
  // Converts back to the form stored in `dz`: index 0 becomes undefined, index 1 becomes pedestal
  // 0.
  const selectedPedestal = () => (selected > 0 ? selected - 1 : undefined);

  function update(): void {
    const { cannon, stats, skillsNode, pagingNode } = screen.parts;
    // Must happen here, not while the page is built: the screen activates these parts after
    // creating the page and before its first update.
    for (const part of [stats, skillsNode, pagingNode]) part.active = false;
    // Previews on a copy, so the record keeps its own `dz`.
    cannon.show({ ...cannon.look!, d: { ...screen.detail, dz: selectedPedestal() } });
    cannon.badge.active = false;
    choices.forEach((choice, index) => {
      choice.chosen = index === selected;
    });
    const held = decodeNum(PlayerInfo.userData.diamond);
    const inUse = screen.detail.dz === selectedPedestal();
    parts.confirm.colour = inUse ? 'grey' : 'green';
    if (inUse) parts.cost.text = '使用中';
    else if (selected === 0) parts.cost.text = '免费';
    else parts.cost.show(held, PEDESTAL_PRICE, held >= PEDESTAL_PRICE);
  }

  choices.forEach((choice, index) => {
    choice.tapped = () => {
      selected = index;
      update();
    };
  });
  parts.confirm.tapped = () => {
    if (!choosePedestal(screen.detail, selectedPedestal())) return;
    screen.playUpgradeEffect();
    tip('底座更改成功');
  };
  return { node, update };
}
