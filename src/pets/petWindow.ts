import { NumMath } from '../core/numMath.ts';
import { percent, reached } from '../core/percent.ts';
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
import { keepPackButton } from '../ui/packButton.ts';
import { COLOUR, onColour } from '../ui/style.ts';
import { onTap } from '../ui/tap.ts';
import { watchRecords } from '../ui/watchRecords.ts';
import { arrangePet, type PetParts, petLayout, showSkill } from './petLayout.ts';
import { critical, critRate, damageRate, interval, petLevel, skillEffect, skillTitle } from './petRules.ts';
import { bestLevel, MAX_LEVEL, SWITCH_LEVEL, switchPets, takeBread } from './petUpgrades.ts';
import { attributesTab, gearTab, transformationTab, washingTab } from './roomPages.ts';
import { PetAnimator } from './roomPet.ts';

/** Texts of the attributes above the tabs, by label name. */
const ATTRIBUTES = {
  damage: () => NumMath.numToString(NumMath.multi(boxsMap.getHighestDamage(), damageRate())),
  damagePer: () => percent(damageRate(), 0, reached),
  critRate: () => percent(critRate(), 0, reached),
  critical: () => percent(critical(), 0, reached),
  speed: () => `${Math.round(100 * interval()) / 100}s`,
  range: () => '全屏',
} as const;

const TRANSFORM = 1;
const GEAR = 2;

/** The tabs 属性, 蜕变, 装备 and 洗髓. `from` is the pet level that unlocks the tab. */
const TABS: readonly { from: number; make(room: GameWindow, pet: PetAnimator): Node }[] = [
  { from: 0, make: attributesTab },
  { from: 20, make: transformationTab },
  { from: 30, make: gearTab },
  { from: 40, make: washingTab },
];

/** Pet level that unlocks the relics. */
const relicsLevel = (): number => (Global.test ? 0 : MAX_LEVEL);

/** Scale of the pet, smaller on the equipment tab. */
const PET_SCALE = { whole: 1.28, small: 0.9 };

/** Returns the texts of the pet's skill or, on the equipment tab, of its equipment set. */
function skillOn(tab: number): [title: string, effect: string] {
  const { id, highSkill } = PlayerInfo.userData.pet;
  if (tab === GEAR) {
    const set = gearSets[Global.tzSkill];
    return [`套装技能：${set?.name ?? '暂无'}`, set?.desc ?? '同时佩戴三件同名装备可获得相应技能'];
  }
  return id === 0 ? ['', '蜕变后可获得技能'] : [skillTitle(id, highSkill), skillEffect(id, highSkill)];
}

/** Updates the title and the description of the skill. */
function showTexts(parts: PetParts, tab: number): void {
  const [title, effect] = skillOn(tab);
  parts.skillName.text = title;
  parts.skill.text = effect;
  parts.skill.y = title ? -20 : 4;
  parts.name.text = tab === GEAR ? '宠物装备' : petKinds[PlayerInfo.userData.pet.id].name;
}

/** Keeps picture, level, attributes and locks up to date with the save. */
function watchPet(room: Node, parts: PetParts): void {
  const { pet } = PlayerInfo.userData;
  watchRecords(
    room,
    () => pet.id,
    (kind) => {
      parts.pet.kind = kind;
    },
  );
  const opening = TABS.map(({ from }, index) => {
    const sign = parts.opening.add(new Capsule(`${from}级`, { width: 76, height: 34, tint: TINT.orange }));
    sign.x = 176 * index - 216;
    return sign;
  });
  watchRecords(room, petLevel, (level) => {
    parts.pet.level = level;
    parts.level.text = `等级：${level}级`;
    TABS.forEach(({ from }, index) => {
      parts.tabs.lock(index, level < from);
      opening[index].active = level < from;
    });
  });
  const ways = [
    { way: parts.switchPet, from: SWITCH_LEVEL },
    { way: parts.relics, from: relicsLevel() },
  ];
  for (const { way, from } of ways) {
    const sign = way.badge.add(new Label(`${from}级开放`, onColour(20, COLOUR.gold)));
    watchRecords(
      room,
      () => bestLevel() >= from,
      (open) => {
        way.colour = open ? 'blue' : 'grey';
        sign.active = !open;
      },
    );
  }
  for (const [name, read] of Object.entries(ATTRIBUTES) as [keyof typeof ATTRIBUTES, () => string][]) {
    watchRecords(parts.attributes, read, (text) => {
      parts[name].text = text;
    });
  }
}

/** Opens the pet screen: four tabs with upgrades, and buttons to the album, the relics and the second pet. */
export function petWindow(): GameWindow | undefined {
  if (PlayerInfo.userData.pet.id < 0) return undefined;
  const { node, parts } = petLayout();
  const room = new FullScreenWindow(node, (space) => arrangePet(parts, space));
  const pet = new PetAnimator(parts.pet);
  const pages: Node[] = [];
  let shown = 0;

  function turn(tab: number): void {
    shown = tab;
    parts.tabs.mark(tab);
    pages[tab] ??= parts.pageNode.add(TABS[tab].make(room, pet));
    pages.forEach((page, index) => {
      page.active = index === tab;
    });
    pages[tab].opacity = 0;
    tween(pages[tab]).to(0.15, { opacity: 255 }).start();
    showTexts(parts, tab);
    showSkill(parts, tab === TRANSFORM || tab === GEAR);
    parts.album.active = tab <= TRANSFORM;
    parts.switchPet.active = tab === 0;
    parts.relics.active = tab === 0;
  }

  watchPet(room, parts);
  watchRecords(
    room,
    () => `${PlayerInfo.userData.pet.id} ${PlayerInfo.userData.pet.highSkill} ${Global.tzSkill}`,
    () => showTexts(parts, shown),
  );
  keepPackButton(parts.gift, 'petPack');
  turn(0);
  parts.tabs.onChoose = (tab) => {
    const { from } = TABS[tab];
    if (petLevel() < from) tip(`宠物等级未达到${from}级`);
    else if (tab !== shown) {
      turn(tab);
      pet.size = tab === GEAR ? PET_SCALE.small : PET_SCALE.whole;
    }
    return false;
  };
  onTap(parts.close, () => room.close());
  parts.help.tapped = () => Main.open('petHelp');
  parts.album.tapped = () => Main.open('petAlbum');
  parts.relics.tapped = () => {
    if (bestLevel() < relicsLevel()) tip(`宠物等级未达到${relicsLevel()}级`);
    else Main.open('petRelics');
  };
  parts.switchPet.tapped = () => {
    if (!switchPets()) return;
    GameAudio?.playEff('shengxing');
    pet.flyIn();
    room.busy = true;
    after(0.5, () => {
      room.busy = false;
    });
    tip('宠物切换成功');
  };
  pet.flyIn();
  takeBread();
  room.newDay = takeBread;
  return room;
}
