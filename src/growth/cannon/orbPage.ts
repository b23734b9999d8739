/*
 * Displays the cannon's orb on the podium and its level, name and description on the page, with
 * fallbacks when there is none.
 */
import { bookConfig } from '../../data/items.ts';
import { Main } from '../../singletons.ts';
import { orbLayout } from './orbLayout.ts';
import { orbOf, orbPicture } from './orbs.ts';
import { showOnPodium } from './starCannonLayout.ts';
import type { StarCannonPage, StarCannonScreen } from './starCannonScreen.ts';

/** Creates the orb tab. The orb itself is upgraded in the popup with the ancient books. */
export function orbPage(screen: StarCannonScreen): StarCannonPage {
  const { node, parts } = orbLayout();
  parts.bookHall.tapped = () => Main.open('bookHall', screen.detail);
  return {
    node,
    update({ d }) {
      const orb = orbOf(d);
      // Without an orb, kind 0 selects the light picture and no beast. The picture is never empty,
      // so the cannon stays hidden either way.
      showOnPodium(screen.parts, orbPicture(orb?.id ?? 0), orb && `hall/beast-${orb.id}`);
      screen.parts.level.text = `等级${orb?.lv ?? 0}`;
      parts.name.text = orb ? `法球·${bookConfig[orb.id].name}` : '暂无法球';
      parts.steps.reached = orb?.lv ?? 0;
      parts.desc.text = orb ? bookConfig[orb.id].desc : '请前往通灵书阁学习';
    },
  };
}
