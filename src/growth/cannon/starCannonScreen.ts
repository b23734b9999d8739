import { cannonId, isGod } from '../../core/cannonKinds.ts';
import { getPaoTypeIndex } from '../../core/cannonRules.ts';
import { NumMath } from '../../core/numMath.ts';
import { percent } from '../../core/percent.ts';
import type { StarCannonRecord } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { eachTick } from '../../engine/component.ts';
import type { Node } from '../../engine/node.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
import { boxsMap, composeBoxs, GameAudio, Main, PlayerInfo } from '../../singletons.ts';
import { FullScreenWindow, type ScreenArea } from '../../ui/fullScreenWindow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { onTap } from '../../ui/tap.ts';
import { keepClear } from '../../ui/toasts.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { LevelUpEffects } from '../research/levelUpEffects.ts';
import { Tooltips } from '../research/tooltips.ts';
import { levelPage } from './levelPage.ts';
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
  const stats = boxsMap.getPaoStats(cannon);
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

/** Locks the tabs that need more stars, and marks the star tab if the player can afford the next star. */
function updateTabs({ tabs }: StarCannonParts, cannon: StarCannon, all: readonly StarCannon[]): void {
  tabs.lock(2, lockReason('talent', cannon.star) !== '');
  tabs.lock(3, lockReason('orb', cannon.star) !== '');
  tabs.showRedDot(1, canGainStar(cannon, all));
}

/** Slides the next cannon onto the podium, from the side of the tapped arrow. */
function slideIn(cannon: Node, direction: 1 | -1): void {
  stopTweens(cannon);
  cannon.scale = CANNON_SCALE;
  tween(cannon)
    .set({ x: 150 * direction, opacity: 0 })
    .to(0.2, { x: 0, opacity: 255 }, 'quadOut')
    .start();
}

/** The open screen: the displayed cannon, the open page, and what their buttons do. */
class CannonScreen implements StarCannonScreen {
  readonly parts: StarCannonParts;
  readonly levelUpEffects: LevelUpEffects;
  readonly window: GameWindow;
  detail: StarCannonRecord;
  readonly #among: readonly StarCannonRecord[];
  readonly #tooltips: Tooltips;
  readonly #lights: MergeLights;
  #pageName: PageName = 'level';
  #page!: StarCannonPage;
  #space?: ScreenArea;

  constructor(first: StarCannonRecord, among: readonly StarCannonRecord[]) {
    const { node, parts } = starCannonLayout();
    this.parts = parts;
    this.detail = first;
    this.#among = among;
    keepClear(parts.stats);
    this.#tooltips = parts.popupNode.add(new Tooltips());
    this.#lights = parts.popupNode.add(new MergeLights());
    this.levelUpEffects = parts.popupNode.add(new LevelUpEffects());
    this.window = new FullScreenWindow(node, (space) => {
      this.#space = space;
      this.#arrange();
    });
    this.#connectNavigation();
    this.#connectExplanations();
    this.#showPage('level');
    watchRecords(
      this.window,
      () => PlayerInfo.revision,
      () => this.#update(),
    );
  }

  #connectNavigation(): void {
    const { tabs, left, right, close } = this.parts;
    tabs.onChoose = (tab) => {
      this.openPage(TABS[tab]);
      return false;
    };
    onTap(left, () => this.#showNeighbour(-1));
    onTap(right, () => this.#showNeighbour(1));
    onTap(close, () => (this.#pageName === 'pedestal' ? this.#showPage('level') : this.window.close()));
  }

  /** Connects the buttons that open help, attributes and the descriptions of the skills. */
  #connectExplanations(): void {
    const { help, attr, mainSkill, levelBonus, talent, orb } = this.parts;
    help.tapped = () => Main.open('starCannonHelp');
    attr.tapped = () => Main.open('starCannonAttr', this.detail);
    mainSkill.tapped = () => this.#explain(describeMainSkill);
    levelBonus.tapped = () => this.#explain(describeLevelBonus);
    talent.tapped = () => {
      if (lockReason('talent', cannonWith(this.detail)!.star)) tip('天赋需要星级达到5星');
      else this.#explain(describeTalent);
    };
    orb.tapped = () => this.#explain(describeOrb);
  }

  #explain(describe: (cannon: StarCannon) => [title: string, text: string]): void {
    this.#tooltips.showText(this.parts.stats, ...describe(cannonWith(this.detail)!));
  }

  #arrange(): void {
    if (this.#space) arrangeStarCannon(this.parts, this.#space, this.#pageName !== 'pedestal');
  }

  #update(): void {
    const all = starCannons();
    const cannon = all.find(({ d }) => d === this.detail);
    if (!cannon) {
      this.window.close();
      return;
    }
    showCannon(this.parts, cannon);
    updateTabs(this.parts, cannon, all);
    this.#page.update(cannon);
    this.#updatePaging(all);
  }

  #updatePaging(all: readonly StarCannon[]): void {
    const { pagingNode, left, right, page } = this.parts;
    const cannons = this.#pageableCannons(all);
    const index = cannons.indexOf(this.detail);
    pagingNode.active &&= cannons.length > 1;
    left.active = index > 0;
    right.active = index < cannons.length - 1;
    page.text = `${index + 1}/${cannons.length}`;
  }

  /** Returns the cannons to page through. Cannons that were used up as materials are left out. */
  #pageableCannons(all: readonly StarCannon[]): StarCannonRecord[] {
    const owned = new Set(all.map(({ d }) => d));
    return this.#among.filter((record) => owned.has(record));
  }

  #showNeighbour(direction: 1 | -1): void {
    const cannons = this.#pageableCannons(starCannons());
    this.detail = cannons[cannons.indexOf(this.detail) + direction] ?? this.detail;
    this.#showPage(lockReason(this.#pageName, cannonWith(this.detail)?.star ?? 0) ? 'level' : this.#pageName);
    slideIn(this.parts.cannon, direction);
  }

  #showPage(name: PageName): void {
    const { pageNode, tabs } = this.parts;
    this.#pageName = name;
    this.#page = PAGES[name](this);
    for (const old of [...pageNode.children]) old.destroy();
    pageNode.add(this.#page.node);
    showOnPodium(this.parts);
    tabs.active = name !== 'pedestal';
    if (tabs.active) tabs.mark(TABS.indexOf(name));
    this.#arrange();
    this.#update();
  }

  openPage(name: PageName): void {
    const locked = lockReason(name, cannonWith(this.detail)?.star ?? 0);
    if (locked) tip(locked);
    else if (name !== this.#pageName) this.#showPage(name);
  }

  playUpgradeEffect(): void {
    const { cannon, shown } = this.parts;
    GameAudio?.playEff('shengxing');
    const { x, y } = this.#lights.fromWorld(shown.toWorld());
    this.#lights.flash(x, y);
    stopTweens(cannon);
    cannon.place(0, 0);
    cannon.opacity = 255;
    tween(cannon)
      .to(0.1, { scale: 1.15 * CANNON_SCALE }, 'quadOut')
      .to(0.2, { scale: CANNON_SCALE }, 'backOut')
      .start();
  }
}

/** Opens the upgrade screen of a star cannon. The arrows page through the cannons in `among`. */
export function starCannon(first: StarCannonRecord, among: readonly StarCannonRecord[] = []): GameWindow | undefined {
  const { window, parts } = new CannonScreen(first, among);
  startIdleAnimation(parts);
  tween(parts.cannon).set({ y: 130 }).to(0.35, { y: 0 }, 'backOut').start();
  // The merge grid displays the cannon's level, which may have changed.
  window.onClosed(() => composeBoxs.redraw());
  return window;
}
