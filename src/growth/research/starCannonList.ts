import { getPaoTypeIndex } from '../../core/cannonRules.ts';
import { eachTick } from '../../engine/component.ts';
import { Main } from '../../singletons.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { type StarCannon, starCannons } from '../cannon/starCannons.ts';
import { canGainStar } from '../cannon/stars.ts';
import { cannonListLayout, type ListedCannon } from './starCannonListLayout.ts';

/** Creates the list of star cannons. `update` reads the cannons from the save. */
export function starCannonList(height: number) {
  const { node, parts } = cannonListLayout(height, ({ d }: StarCannon & ListedCannon) =>
    Main.open(
      'starCannon',
      d,
      parts.list.items.map((cannon) => cannon.d),
    ),
  );
  function update(filter = parts.filters.chosen): void {
    const all = starCannons();
    const matching = all.filter(({ type, lv }) => filter === 0 || getPaoTypeIndex(type, lv) === filter - 1);
    parts.list.items = matching.map((cannon) => ({ ...cannon, ready: canGainStar(cannon, all) }));
    if (matching.length > 0) parts.empty.text = '';
    else parts.empty.text = all.length > 0 ? '这里还没有炮台' : '两台相同的12阶炮可以合成星级炮';
  }
  parts.filters.onChoose = (filter) => {
    parts.list.offset = 0;
    update(filter);
  };
  // Automatic merging can change the cannons while the page is open.
  watchRecords(
    node,
    () =>
      starCannons()
        .map(({ d, star }) => `${d.i}:${star}`)
        .join(),
    () => update(),
  );
  // Update the list when a full-screen window closes, because cannons may have been upgraded there.
  let hidden = false;
  eachTick(node, () => {
    if (hidden === Main.hidden) return;
    hidden = Main.hidden;
    if (!hidden) update();
  });
  return { node, update: () => update() };
}
