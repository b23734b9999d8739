import { cannonId, isGod } from '../../core/cannonKinds.ts';
import { getPaoTypeIndex } from '../../core/cannonRules.ts';
import { NumMath } from '../../core/numMath.ts';
import { percent } from '../../core/percent.ts';
import type { StarCannonRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { eachTick } from '../../engine/component.ts';
import type { Node } from '../../engine/node.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { composeBoxs, GameAudio, Main, PlayerInfo } from '../../singletons.ts';
import { FullScreenWindow, fadeToPage, type ScreenArea } from '../../ui/fullScreenWindow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { onTap } from '../../ui/tap.ts';
import { keepClear } from '../../ui/toasts.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { LevelUpEffects } from '../research/levelUpEffects.ts';
import { Tooltips } from '../research/tooltips.ts';
import { levelPage } from './levelPage.ts';
import { statsOf } from './levels.ts';
import { orbPage } from './orbPage.ts';
import { orbOf, orbPicture } from './orbs.ts';
import { pedestalPage } from './pedestalPage.ts';
import { describeLevelBonus, describeMainSkill, describeOrb, describeTalent } from './skills.ts';
import {
  arrangeStarCannon,
  CANNON_SCALE,
  type StarCannonParts,
  showOnPodium,
  starCannonLayout,
} from './starCannonLayout.ts';
import { cannonWith, type StarCannon, starCannons } from './starCannons.ts';
import { canGainStar, MAX_STARS } from './stars.ts';
import { starUpPage } from './starUpPage.ts';
import { talentOf } from './talentAndPedestal.ts';
import { talentPage } from './talentPage.ts';

/** The star cannon screen, as its tab pages see it. */
export interface StarCannonScreen {
  readonly parts: StarCannonParts;
  /** Record of the displayed cannon. */
  readonly detail: StarCannonRecord;
  readonly levelUpEffects: LevelUpEffects;
  /** Opens another page, or shows why it is locked. */
  openPage(page: PageName): void;
  /** Plays the sound and the flash for an upgrade. */
  playUpgradeEffect(): void;
}

/** A tab page of the star cannon screen. */
export interface StarCannonPage {
  node: Node;
  /** Updates the page. The screen has already updated the parts around it. */
  update(cannon: StarCannon): void;
}

const PAGES = { level: levelPage, star: starUpPage, talent: talentPage, orb: orbPage, pedestal: pedestalPage };
type PageName = keyof typeof PAGES;
/** Pages by tab. The pedestal page has no tab: a button on the level page opens it. */
const TABS: readonly PageName[] = ['level', 'star', 'talent', 'orb'];

/** Stars that a cannon needs for a page, and the message shown until then. */
const REQUIREMENTS: Partial<Record<PageName, readonly [star: number, locked: string]>> = {
  talent: [5, '镶嵌需要星级达到5星'],
  orb: [9, '法球需要星级达到9星'],
  pedestal: [5, '星级达到5星才能选择底座'],
};

/** Returns the reason why a page is locked, or an empty string. */
function lockReason(page: PageName, star: number): string {
  if (page === 'star' && star >= MAX_STARS) return '星级已满';
  const [from, locked] = REQUIREMENTS[page] ?? [0, ''];
  return star < from ? locked : '';
}

/** Vertical movement of the cannon above the podium. `seconds` is the duration of one up-and-down movement. */
const HOVER = { y: 104, distance: 6, seconds: 2 };
/** Rotation of the rays in degrees per tick: one turn per minute. */
const RAY_TURN = 0.1;

/** Shows the cannon with its attributes and skills. */
function showCannon(parts: StarCannonParts, cannon: StarCannon): void {
  const { type, lv, star, strength, d } = cannon;
  const { name, skill } = Main.getAttrById(cannonId(type, lv))!;
  parts.cannon.show({ type, lv, star: 0, d });
  parts.cannon.badge.active = false;
  parts.name.text = name;
  parts.type.picture = `ui/type-${getPaoTypeIndex(type, lv)}`;
  parts.stars.show(star);
  parts.level.text = `等级${strength}`;
  const stats = statsOf(cannon);
  parts.damage.text = NumMath.numToString(stats.damage);
  parts.critRate.text = percent(stats.critRate, 2);
  parts.critDamage.text = percent(stats.critical, 2);
  parts.mainSkill.show(`skill/${skill}`, Math.min(4, Math.max(1, star - 4)));
  parts.levelBonus.show('skill/passive');
  if (lockReason('talent', star)) parts.talent.show('skill/none');
  else parts.talent.show(isGod(lv) ? 'skill/talent-god' : 'skill/talent', talentOf(d));
  const orb = orbOf(d);
  if (lockReason('orb', star)) parts.orb.show('skill/none');
  else parts.orb.show(orbPicture(orb?.id ?? 0), orb?.lv ?? 0, orb && `hall/beast-${orb.id}`);
}

/** Starts the idle animation: pulsing light, rotating rays, and a cannon that hovers above the podium. */
function startIdleAnimation({ shown, rays, beam }: StarCannonParts): void {
  let tick = 0;
  eachTick(shown, () => {
    const wave = Math.sin((++tick * Math.PI) / 30 / HOVER.seconds);
    shown.y = HOVER.y + HOVER.distance * wave;
    beam.opacity = 217 + 38 * wave;
    rays.angle += RAY_TURN;
  });
}

/** Opens the upgrade screen of a star cannon. The arrows page through the cannons in `among`. */
export function starCannon(first: StarCannonRecord, among: readonly StarCannonRecord[] = []): GameWindow | undefined {
  const { node, parts } = starCannonLayout();
  keepClear(parts.stats);
  const tooltips = parts.popupNode.add(new Tooltips());
  const lights = parts.popupNode.add(new MergeLights());
  const levelUpEffects = parts.popupNode.add(new LevelUpEffects());
  let detail = first;
  let name: PageName = 'level';
  let page: StarCannonPage;
  let space: ScreenArea | undefined;

  const arrange = () => space && arrangeStarCannon(parts, space, name !== 'pedestal');
  const window = new FullScreenWindow(node, (screenSpace) => {
    space = screenSpace;
    arrange();
  });

  const screen: StarCannonScreen = {
    parts,
    get detail() {
      return detail;
    },
    levelUpEffects,
    openPage,
    playUpgradeEffect() {
      GameAudio?.playEff('shengxing');
      const { x, y } = lights.fromWorld(parts.shown.toWorld());
      lights.flash(x, y);
      stopTweens(parts.cannon);
      parts.cannon.place(0, 0);
      parts.cannon.opacity = 255;
      tween(parts.cannon)
        .to(0.1, { scale: 1.15 * CANNON_SCALE }, 'quadOut')
        .to(0.2, { scale: CANNON_SCALE }, 'backOut')
        .start();
    },
  };

  /** Returns the cannons to page through. Cannons that were used up as materials are left out. */
  function pageableCannons(all: readonly StarCannon[]): StarCannonRecord[] {
    const owned = new Set(all.map(({ d }) => d));
    return among.filter((record) => owned.has(record));
  }

  function update(): void {
    const all = starCannons();
    const cannon = all.find(({ d }) => d === detail);
    if (!cannon) {
      window.close();
      return;
    }
    showCannon(parts, cannon);
    const { tabs, pagingNode, left, right } = parts;
    tabs.lock(2, lockReason('talent', cannon.star) !== '');
    tabs.lock(3, lockReason('orb', cannon.star) !== '');
    tabs.point(1, canGainStar(cannon, all));
    page.update(cannon);
    const cannons = pageableCannons(all);
    const index = cannons.indexOf(detail);
    pagingNode.active &&= cannons.length > 1;
    left.active = index > 0;
    right.active = index < cannons.length - 1;
    parts.page.text = `${index + 1}/${cannons.length}`;
  }

  function showPage(next: PageName): void {
    name = next;
    page = PAGES[name](screen);
    for (const old of [...parts.pageNode.children]) old.destroy();
    fadeToPage(parts.pageNode, page.node);
    showOnPodium(parts);
    parts.tabs.active = name !== 'pedestal';
    if (parts.tabs.active) parts.tabs.mark(TABS.indexOf(name));
    arrange();
    update();
  }

  function openPage(next: PageName): void {
    const locked = lockReason(next, cannonWith(detail)?.star ?? 0);
    if (locked) tip(locked);
    else if (next !== name) showPage(next);
  }

  function showNeighbour(direction: 1 | -1): void {
    const cannons = pageableCannons(starCannons());
    detail = cannons[cannons.indexOf(detail) + direction] ?? detail;
    showPage(lockReason(name, cannonWith(detail)?.star ?? 0) ? 'level' : name);
    stopTweens(parts.cannon);
    parts.cannon.scale = CANNON_SCALE;
    tween(parts.cannon)
      .set({ x: 150 * direction, opacity: 0 })
      .to(0.2, { x: 0, opacity: 255 }, 'quadOut')
      .start();
  }

  parts.tabs.onChoose = (tab) => {
    openPage(TABS[tab]);
    return false;
  };
  onTap(parts.left, () => showNeighbour(-1));
  onTap(parts.right, () => showNeighbour(1));
  onTap(parts.close, () => (name === 'pedestal' ? showPage('level') : window.close()));
  parts.help.tapped = () => Main.open('starCannonHelp');
  parts.attr.tapped = () => Main.open('starCannonAttr', detail);
  const explain = (describe: (cannon: StarCannon) => [title: string, text: string]) =>
    tooltips.showText(parts.stats, ...describe(cannonWith(detail)!));
  parts.mainSkill.tapped = () => explain(describeMainSkill);
  parts.levelBonus.tapped = () => explain(describeLevelBonus);
  parts.talent.tapped = () => {
    if (lockReason('talent', cannonWith(detail)!.star)) tip('天赋需要星级达到5星');
    else explain(describeTalent);
  };
  parts.orb.tapped = () => explain(describeOrb);

  showPage('level');
  watchRecords(window, () => PlayerInfo.revision, update);
  startIdleAnimation(parts);
  tween(parts.cannon).set({ y: 130 }).to(0.35, { y: 0 }, 'backOut').start();
  // The merge grid displays the cannon's level, which may have changed.
  window.onClosed(() => composeBoxs.redraw());
  return window;
}
