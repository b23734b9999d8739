/*
 * Builds the tab that shows a cannon's talent and sells its next level. `update` draws from the
 * cannon it receives, whereas a tap reads `screen.detail` at that moment and leaves checks and
 * payment to `upgradeTalent`.
 */
import { itemCount } from '../../core/bag.ts';
import { isGod } from '../../core/cannonKinds.ts';
import { ITEM } from '../../data/itemIds.ts';
import { COLOUR } from '../../ui/style.ts';
import { talentText } from './skills.ts';
import { showOnPodium } from './starCannonLayout.ts';
import type { StarCannonPage, StarCannonScreen } from './starCannonScreen.ts';
import { gemsFor, talentOf, upgradeTalent } from './talentAndPedestal.ts';
import { talentLayout } from './talentLayout.ts';

/** Creates the talent tab, where the player upgrades the talent with gem shards. */
export function talentPage(screen: StarCannonScreen): StarCannonPage {
  const { node, parts } = talentLayout();
  parts.inlay.tapped = () => {
    // The effect plays only after a paid upgrade; a refusal returns false.
    if (upgradeTalent(screen.detail)) screen.playUpgradeEffect();
  };
  return {
    node,
    update(cannon) {
      const talent = talentOf(cannon.d);
      const price = gemsFor(cannon.lv, talent);
      const gems = itemCount(ITEM.gemShard);
      showOnPodium(screen.parts, isGod(cannon.lv) ? 'hall/gem-god' : 'hall/gem');
      screen.parts.level.text = `等级${talent}`;
      parts.name.text = `天赋（${talent}级）`;
      parts.steps.reached = talent;
      parts.desc.text = talentText(cannon, COLOUR.positive);
      parts.cost.active = price > 0;
      parts.cost.show(gems, price, gems >= price);
      // At level 10 the price is 0, which any number of gems would cover, so the price must be
      // checked too.
      parts.inlay.redDot = price > 0 && gems >= price;
    },
  };
}
