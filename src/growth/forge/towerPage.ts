import type { ForgeApi, ListedPiece } from '../../contracts/board.ts';
import { decodeNum } from '../../core/encoding.ts';
import { shownStage } from '../../core/features.ts';
import { offerPack } from '../../core/giftPacks.ts';
import { getSuiPianNeed } from '../../core/growth.ts';
import { tip } from '../../core/tip.ts';
import { talouName } from '../../data/towers.ts';
import { after } from '../../engine/clock.ts';
import type { Node } from '../../engine/node.ts';
import { composeBoxs, GameAudio, Global, Main, PlayerInfo } from '../../singletons.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { keepPackButton } from '../../ui/packButton.ts';
import { COLOUR } from '../../ui/style.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import type { ForgeParts } from './forgeLayout.ts';
import { ForgeSlot, type SlotOwner } from './forgeSlot.ts';
import {
  ACTIVATION_PRICE,
  activate,
  buildTower,
  type SkillPlace,
  scoreColour,
  skillAt,
  skillColour,
  skillRoleAt,
  skillShare,
  skillText,
  towerOf,
  upgradeTower,
} from './towers.ts';
import { TowerView } from './towerView.ts';

const GRADES = ['I', 'II', 'III'];
const ORDINALS = ['一', '二', '三'];
const PLACES = [0, 1, 2, 3] as const satisfies SkillPlace[];
/** Scale of the tower, so that it fills the beam of light. */
const TOWER_SCALE = 1.25;
/** Time in seconds for which the button ignores taps after a purchase, to prevent accidental double taps. */
const COOLDOWN = 0.5;

/** Offers a pack of fragments to players without a tower who are far from being able to build one. */
function offerFragments(): void {
  const { userData, boxData } = PlayerInfo;
  const without = boxData.haveBoxType3.length === 0 && boxData.mapBox.every(({ type }) => type !== 3);
  if (without && shownStage() < 500 && decodeNum(userData.suiPian) < 300) offerPack('towerPack');
}

const emptyText = (place: SkillPlace): string =>
  place === 0 ? '激活后获得主技能' : `第${ORDINALS[place - 1]}副技能未开启，需品阶${GRADES[place - 1]}`;

/** The tower tab of the forge, where towers are built, activated and upgraded and their skills re-rolled. */
export class TowerPage {
  readonly node: Node;
  readonly slot: ForgeSlot;
  readonly #parts: ForgeParts;
  readonly #forge: ForgeApi;
  readonly #view = new TowerView(TOWER_SCALE);
  readonly #lights = new MergeLights();
  /** The skills displayed last and the tower that they belong to; used to highlight changes. */
  #lastShown: { slot?: ListedPiece; skills: string[] } = { skills: [] };
  /** The button is disabled for a moment after a purchase. */
  #coolingDown = false;

  constructor(parts: ForgeParts, room: ForgeApi & SlotOwner) {
    this.node = parts.towerNode;
    this.#parts = parts;
    this.#forge = room;
    parts.towerPlace.add(this.#view);
    this.slot = new ForgeSlot(this.#view, parts.towerHint, room);
    keepPackButton(parts.towerPack, 'towerPack');
    parts.helpBtn.tapped = () => Main.open('towerHelp');
    parts.overviewBtn.tapped = () => Main.open('towerOverview');
    for (const place of PLACES) {
      this.#row(place).washBtn.tapped = () => {
        if (room.slot && !room.busy) Main.open('towerWash', room.slot, place);
      };
    }
    // Popups can also change the tower and the player's currencies.
    watchRecords(
      this.node,
      () => JSON.stringify([room.slot?.record, PlayerInfo.userData.suiPian, PlayerInfo.userData.diamond]),
      () => this.update(),
    );
  }

  #row(place: SkillPlace) {
    const { mainSkill, skill1, skill2, skill3 } = this.#parts;
    return [mainSkill, skill1, skill2, skill3][place];
  }

  enter(): void {
    this.#setActive(true);
    offerFragments();
  }

  leave(): void {
    this.#setActive(false);
  }

  #setActive(on: boolean): void {
    const { towerOffer, helpBtn, overviewBtn, progressNode } = this.#parts;
    for (const part of [this.node, towerOffer, helpBtn, overviewBtn, progressNode]) part.active = on;
  }

  update(): void {
    const { slot } = this.#forge;
    const { towerName } = this.#parts;
    if (slot) {
      const { t, n = 0 } = towerOf(slot.record);
      this.#view.tower = slot;
      towerName.text = `${talouName[t]}${t ? ` ${GRADES[slot.record.lv - 1]}阶` : ''}（评分${n}）`;
      towerName.colour = scoreColour(n);
    } else {
      towerName.text = '塔楼未放入，可建造新塔楼';
      towerName.colour = COLOUR.running;
    }
    for (const place of PLACES) this.#showSkill(place);
    this.#flashChanges();
    this.#showAction();
  }

  #flashChanges(): void {
    const { slot } = this.#forge;
    const skills = PLACES.map((place) => String(slot && skillAt(slot.record, place)));
    if (slot && slot === this.#lastShown.slot)
      for (const place of PLACES) if (skills[place] !== this.#lastShown.skills[place]) this.#row(place).flash();
    this.#lastShown = { slot, skills };
  }

  #showSkill(place: SkillPlace): void {
    const { slot } = this.#forge;
    const row = this.#row(place);
    const skill = slot && skillAt(slot.record, place);
    if (!skill) {
      row.show(emptyText(place));
      return;
    }
    const { lv } = slot.record;
    const use = skillRoleAt(place);
    row.show(skillText(skill, use, lv), skillColour(skill, use), true);
    if (place > 0) return;
    const { talouMaxLv } = Global;
    row.next = lv < talouMaxLv ? `进阶后提升至${skillShare((skill[1] * (lv + 1)) / talouMaxLv)}` : '该塔品阶已达到满级';
  }

  /** Shows the next possible upgrade on the button, and in the bar how much of its price the player has. */
  #showAction(): void {
    const { slot } = this.#forge;
    const { foot, progress, progressIcon } = this.#parts;
    const { diamond, suiPian } = PlayerInfo.userData;
    const isBase = slot !== undefined && towerOf(slot.record).t === 0;
    const isTop = !isBase && slot?.record.lv === Global.talouMaxLv;
    const owned = decodeNum(isBase ? diamond : suiPian);
    const need = isBase ? ACTIVATION_PRICE : getSuiPianNeed(slot?.record.lv ?? 0);
    foot.main.text = slot ? (isBase ? '激活' : '进阶') : '建造';
    foot.main.enabled = !isTop && !this.#coolingDown;
    progressIcon.picture = isBase ? 'icon/diamond' : 'icon/fragment';
    progress.share = isTop ? 1 : owned / need;
    progress.text = isTop ? String(owned) : `${owned}/${need}`;
  }

  #startCooldown(): void {
    this.#coolingDown = true;
    after(COOLDOWN, () => {
      this.#coolingDown = false;
      if (this.#forge.tab === 'towers') this.#showAction();
    });
  }

  runAction(): void {
    const { slot } = this.#forge;
    if (!slot) this.#build();
    else if (towerOf(slot.record).t === 0) {
      if (!activate(slot)) return;
      GameAudio?.playEff('shengxing');
      Main.open('towerActivation', slot);
    } else if (upgradeTower(slot)) {
      this.#startCooldown();
      GameAudio?.playEff('shengxing');
      this.#lights.present(this.#view);
      tip('进阶成功');
      this.update();
    }
  }

  #build(): void {
    const built = buildTower();
    if (!built) return;
    this.#startCooldown();
    this.#forge.put(built);
    this.slot.dropIn();
    composeBoxs.updateSwitchLb();
    GameAudio?.playEff('buy');
    tip('建造成功');
  }
}
