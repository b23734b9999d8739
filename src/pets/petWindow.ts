import { NumMath } from '../core/numMath.ts';
import { floorWithTolerance, percent } from '../core/percent.ts';
import { tip } from '../core/tip.ts';
import { gearSets, petKinds } from '../data/pets.ts';
import { after } from '../engine/clock.ts';
import { Label } from '../engine/label.ts';
import type { Node } from '../engine/node.ts';
import { tween } from '../engine/tween.ts';
import { boxsMap, GameAudio, Global, Main, PlayerInfo } from '../singletons.ts';
import { Capsule, TINT } from '../ui/capsule.ts';
import { FullScreenWindow } from '../ui/fullScreenWindow.ts';
import type { GameWindow } from '../ui/gameWindow.ts';
import { setUpPackButton } from '../ui/packButton.ts';
import { COLOUR, onColour } from '../ui/style.ts';
import { onTap } from '../ui/tap.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { PetAnimator } from './petAnimator.ts';
import { arrangePet, PET_SCALE, type PetParts, petLayout, showSkill } from './petLayout.ts';
import { critical, critRate, damageRate, interval, petLevel, skillEffect, skillTitle } from './petRules.ts';
import { attributesTab, gearTab, transformationTab, washingTab } from './petTabs.ts';
import { bestLevel, claimDailyBread, MAX_LEVEL, SWITCH_LEVEL, switchPets } from './petUpgrades.ts';

/** Texts of the attributes above the tabs, by label name. */
const ATTRIBUTES = {
  damage: () => NumMath.numToString(NumMath.multi(boxsMap.getHighestDamage(), damageRate())),
  damagePer: () => percent(damageRate(), 0, floorWithTolerance),
  critRate: () => percent(critRate(), 0, floorWithTolerance),
  critical: () => percent(critical(), 0, floorWithTolerance),
  speed: () => `${Math.round(100 * interval()) / 100}s`,
  range: () => '全屏',
} as const;

/** Indices of the tabs that show a skill instead of the attributes. */
const TRANSFORMATION = 1;
const GEAR = 2;

/** The tabs 属性, 蜕变, 装备 and 洗髓. `level` is the pet level that unlocks the tab. */
const TABS: readonly { level: number; create(pet: PetAnimator, window: GameWindow): Node }[] = [
  { level: 0, create: attributesTab },
  { level: 20, create: transformationTab },
  { level: 30, create: gearTab },
  { level: 40, create: washingTab },
];

/** Pet level that unlocks the relics. */
const relicsLevel = (): number => (Global.test ? 0 : MAX_LEVEL);

/** Returns the texts of the pet's skill or, on the equipment tab, of its equipment set. */
function skillTexts(tab: number): [title: string, effect: string] {
  const { id, highSkill } = PlayerInfo.userData.pet;
  if (tab === GEAR) {
    const set = gearSets[Global.tzSkill];
    return [`套装技能：${set?.name ?? '暂无'}`, set?.desc ?? '同时佩戴三件同名装备可获得相应技能'];
  }
  return id === 0 ? ['', '蜕变后可获得技能'] : [skillTitle(id, highSkill), skillEffect(id, highSkill)];
}

/** Updates the title of the window, and the name and the description of the skill. */
function showTexts(parts: PetParts, tab: number): void {
  const [title, effect] = skillTexts(tab);
  parts.skillName.text = title;
  parts.skill.text = effect;
  parts.skill.y = title ? -20 : 4;
  parts.name.text = tab === GEAR ? '宠物装备' : petKinds[PlayerInfo.userData.pet.id].name;
}

/** Keeps picture, level, attributes and locks up to date with the save. */
function watchPet(window: Node, parts: PetParts): void {
  const { pet } = PlayerInfo.userData;
  watchRecords(
    window,
    () => pet.id,
    (kind) => {
      parts.pet.kind = kind;
    },
  );
  const levelTags = TABS.map(({ level }, index) => {
    const tag = parts.levelTags.add(new Capsule(`${level}级`, { width: 76, height: 34, tint: TINT.orange }));
    tag.x = 176 * index - 216;
    return tag;
  });
  watchRecords(window, petLevel, (current) => {
    parts.pet.level = current;
    parts.level.text = `等级：${current}级`;
    TABS.forEach(({ level }, index) => {
      parts.tabs.lock(index, current < level);
      levelTags[index].active = current < level;
    });
  });
  const lockedButtons = [
    { button: parts.switchPet, level: SWITCH_LEVEL },
    { button: parts.relics, level: relicsLevel() },
  ];
  for (const { button, level } of lockedButtons) {
    const hint = button.badge.add(new Label(`${level}级开放`, onColour(20, COLOUR.gold)));
    watchRecords(
      window,
      () => bestLevel() >= level,
      (unlocked) => {
        button.colour = unlocked ? 'blue' : 'grey';
        hint.active = !unlocked;
      },
    );
  }
  for (const [name, read] of Object.entries(ATTRIBUTES) as [keyof typeof ATTRIBUTES, () => string][]) {
    watchRecords(parts.attributes, read, (text) => {
      parts[name].text = text;
    });
  }
}

/** Switches between the tabs. The page of a tab is created when the tab is opened for the first time. */
class TabPages {
  current = 0;
  readonly #window: GameWindow;
  readonly #parts: PetParts;
  readonly #pet: PetAnimator;
  readonly #pages: Node[] = [];

  constructor(window: GameWindow, parts: PetParts, pet: PetAnimator) {
    this.#window = window;
    this.#parts = parts;
    this.#pet = pet;
  }

  open(tab: number): void {
    const parts = this.#parts;
    this.current = tab;
    parts.tabs.mark(tab);
    this.#showPage(tab);
    showTexts(parts, tab);
    showSkill(parts, tab === TRANSFORMATION || tab === GEAR);
    parts.album.active = tab <= TRANSFORMATION;
    parts.switchPet.active = tab === 0;
    parts.relics.active = tab === 0;
  }

  /** Opens the tab that the player has tapped, unless it is locked. */
  choose(tab: number): void {
    const { level } = TABS[tab];
    if (petLevel() < level) tip(`宠物等级未达到${level}级`);
    else if (tab !== this.current) {
      this.open(tab);
      this.#pet.scale = tab === GEAR ? PET_SCALE.small : PET_SCALE.normal;
    }
  }

  #showPage(tab: number): void {
    const pages = this.#pages;
    pages[tab] ??= this.#parts.pageNode.add(TABS[tab].create(this.#pet, this.#window));
    pages.forEach((page, index) => {
      page.active = index === tab;
    });
    pages[tab].opacity = 0;
    tween(pages[tab]).to(0.15, { opacity: 255 }).start();
  }
}

function openRelics(): void {
  if (bestLevel() < relicsLevel()) tip(`宠物等级未达到${relicsLevel()}级`);
  else Main.open('petRelics');
}

/** Switches to the player's other pet, which flies in. */
function showOtherPet(window: GameWindow, pet: PetAnimator): void {
  if (!switchPets()) return;
  GameAudio?.playEff('shengxing');
  pet.flyIn();
  window.busy = true;
  after(0.5, () => {
    window.busy = false;
  });
  tip('宠物切换成功');
}

/** Opens the pet screen: four tabs with upgrades, and buttons to the album, the relics and the second pet. */
export function petWindow(): GameWindow | undefined {
  if (PlayerInfo.userData.pet.id < 0) return undefined;
  const { node, parts } = petLayout();
  const window = new FullScreenWindow(node, (space) => arrangePet(parts, space));
  const pet = new PetAnimator(parts.pet);
  const pages = new TabPages(window, parts, pet);

  watchPet(window, parts);
  watchRecords(
    window,
    () => `${PlayerInfo.userData.pet.id} ${PlayerInfo.userData.pet.highSkill} ${Global.tzSkill}`,
    () => showTexts(parts, pages.current),
  );
  setUpPackButton(parts.gift, 'petPack');
  pages.open(0);
  parts.tabs.onChoose = (tab) => {
    pages.choose(tab);
    return false;
  };
  onTap(parts.close, () => window.close());
  parts.help.tapped = () => Main.open('petHelp');
  parts.album.tapped = () => Main.open('petAlbum');
  parts.relics.tapped = openRelics;
  parts.switchPet.tapped = () => showOtherPet(window, pet);
  pet.flyIn();
  claimDailyBread();
  window.newDay = claimDailyBread;
  return window;
}
