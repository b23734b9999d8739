import { isOpen } from '../../core/features.ts';
import { vipShows } from '../../core/vip.ts';
import { tween } from '../../engine/tween.ts';
import type { RoundButton } from '../../ui/roundButton.ts';
import type { BattlePage } from '../battlePage.ts';

/** The features that bring buttons of the page; the others are there from the start. */
const OPEN_FROM = {
  doubleDamageBtn: 'doubleDamage',
  questBtn: 'quests',
  formationBtn: 'editing',
  autoAddBtn: 'automatic',
  autoComposeBtn: 'automatic',
  sortBtn: 'sort',
  fastAddBtn: 'fastBuild',
} as const;

/** What has just opened pops up; at the start of the game everything is simply there. */
function show(button: RoundButton, open: boolean): void {
  if (open && !button.active) {
    button.scale = 0;
    tween(button).to(0.4, { scale: 1 }, 'backOut').start();
  }
  button.active = open;
}

export function showOpened(page: BattlePage): void {
  for (const [name, from] of Object.entries(OPEN_FROM)) show(page[name as keyof typeof OPEN_FROM], isOpen(from));
  page.vipLevelBtn.active = vipShows();
  page.leftMenu.arrange();
}

/** From this field on there is less room at its sides. */
const WIDE_FIELD = 2;

const SIDES = {
  doubleDamageBtn: { side: -1, caption: '双倍伤害', short: '伤害' },
  questBtn: { side: -1 },
  creazyBtn: { side: -1 },
  vipLevelBtn: { side: -1 },
  menuBtn: { side: -1 },
  doubleSpeedBtn: { side: 1, caption: '双倍速度', short: '速度' },
  activityBtn: { side: 1 },
  packBtn: { side: 1 },
  formationBtn: { side: 1 },
} as const;

/** Beside wide fields the buttons are smaller, and taps on the field go past them. */
export function placeSides(page: BattlePage, mapIndex: number): void {
  const wide = mapIndex >= WIDE_FIELD;
  // Its time is longer than the button is wide.
  page.packBtn.badge.x = wide ? -14 : 0;
  for (const [name, look] of Object.entries(SIDES)) {
    const button = page[name as keyof typeof SIDES];
    button.x = look.side * (wide ? 339 : 325);
    button.size = wide ? 64 : 86;
    if ('short' in look) button.caption = wide ? look.short : look.caption;
    button.touchPad = 0;
    if (wide) Object.assign(button, { width: 66, height: 90 });
  }
}
