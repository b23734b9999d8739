import { custom, group, sprite } from '../engine/tree.ts';
import { Button } from '../ui/button.ts';
import { Counter } from '../ui/counter.ts';
import { currencyCounters, type ScreenArea } from '../ui/fullScreenWindow.ts';
import { Ribbon } from '../ui/ribbon.ts';
import { COLOUR, onColour } from '../ui/style.ts';
import { panelTabs } from '../ui/tabs.ts';
import { SkinPreview } from './skinPreview.ts';
import { SKIN_KINDS } from './skinRow.ts';
import { SkinTile, TILE } from './skinTile.ts';

const STEP = TILE.width + 6;
/** Position above the lower edge, and height, of the panel with the skins. The bar with the buttons is below it. */
const PANEL = { y: 112, height: 270 };
const BAR = 112;
const HEAD = 170;

const tile = <Name extends string>(name: Name, at: number) => custom(name, new SkinTile(), { x: (at - 2) * STEP });

/** Layout of the skin shop for a screen: a preview, and the skins of one kind below it. */
export function skinShopLayout({ width, height, top, bottom }: ScreenArea) {
  const foot = bottom - height / 2;
  const tabs = foot + PANEL.y + PANEL.height + 30;
  const free = height / 2 - top - HEAD - tabs - 40;
  const scale = Math.min(0.96, free / (4 * 124 + 49));
  return group(
    'skinShop',
    {},
    custom('preview', new SkinPreview(width, height, tabs + 40 + free / 2, scale)),
    group(
      'topNode',
      { y: height / 2 - top },
      ...currencyCounters('gold', 'diamond'),
      custom('points', new Counter('item/1023', COLOUR.gold, 176), { x: 123, y: -42 }),
      custom('title', new Ribbon(SKIN_KINDS.bg), { y: -122 }),
    ),
    custom('tabs', panelTabs(Object.values(SKIN_KINDS)), { y: tabs }),
    sprite('', 'ui/panel-dark', { y: tabs - 30, anchorY: 1, width: 730, height: PANEL.y + PANEL.height + 60 }),
    group(
      'tiles',
      { y: foot + PANEL.y + PANEL.height / 2 - 4 },
      tile('skin0', 0),
      tile('skin1', 1),
      tile('skin2', 2),
      tile('skin3', 3),
      tile('skin4', 4),
    ),
    skinBar(foot + BAR / 2),
  );
}

/** Covers the page bar while the shop is open. */
const skinBar = (y: number) =>
  group(
    'skinNode',
    { y },
    sprite('', 'ui/pixel', { y: -50, anchorY: 1, width: 760, height: 100, tint: 0x2c3a82 }),
    sprite('', 'ui/pagebar', { width: 760 }),
    custom('backBtn', new Button('返回', { colour: 'blue', width: 200, height: 94, icon: 'icon/back' }), {
      x: -253,
      y: -4,
    }),
    custom('buyBtn', new Button('购买皮肤', { width: 490, height: 94, style: onColour(40), sound: null }), {
      x: 108,
      y: -4,
    }),
  );
