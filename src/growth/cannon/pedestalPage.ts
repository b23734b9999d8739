import { decodeNum } from '../../core/encoding.ts';
import { tip } from '../../core/tip.ts';
import { PlayerInfo } from '../../singletons.ts';
import type { StarCannonPage, StarCannonScreen } from './hall.ts';
import { pedestalLayout } from './pedestalLayout.ts';
import { choosePedestal, PEDESTAL_PRICE } from './talentAndPedestal.ts';

/** Creates the pedestal page. The cannon previews the selected pedestal; the player pays when they confirm. */
export function pedestalPage(hall: StarCannonScreen): StarCannonPage {
  const { node, parts } = pedestalLayout();
  const { choices } = parts;
  /** Index of the selected choice; 0 means no pedestal. */
  let choice = (hall.detail.dz ?? -1) + 1;
  const chosen = () => (choice > 0 ? choice - 1 : undefined);

  function show(): void {
    const { cannon, stats, skillsNode, pagingNode } = hall.parts;
    for (const part of [stats, skillsNode, pagingNode]) part.active = false;
    cannon.show({ ...cannon.look!, d: { ...hall.detail, dz: chosen() } });
    cannon.badge.active = false;
    choices.forEach((one, index) => {
      one.chosen = index === choice;
    });
    const held = decodeNum(PlayerInfo.userData.diamond);
    const worn = hall.detail.dz === chosen();
    parts.confirm.colour = worn ? 'grey' : 'green';
    if (worn) parts.cost.text = '使用中';
    else if (choice === 0) parts.cost.text = '免费';
    else parts.cost.show(held, PEDESTAL_PRICE, held >= PEDESTAL_PRICE);
  }

  choices.forEach((one, index) => {
    one.tapped = () => {
      choice = index;
      show();
    };
  });
  parts.confirm.tapped = () => {
    if (!choosePedestal(hall.detail, chosen())) return;
    hall.playUpgradeEffect();
    tip('底座更改成功');
  };
  return { node, update: show };
}
