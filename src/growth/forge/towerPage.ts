import type { ListedPiece } from '../../contracts/battlePage.ts';
import { decodeNum } from '../../core/encoding.ts';
import { shownBestStage } from '../../core/features.ts';
import { offerPack } from '../../core/giftPacks.ts';
import { getSuiPianNeed } from '../../core/growth.ts';
import { tip } from '../../core/tip.ts';
import { talouName } from '../../data/towers.ts';
import { after } from '../../engine/clock.ts';
import type { Node } from '../../engine/node.ts';
import { composeBoxs, GameAudio, Global, Main, PlayerInfo } from '../../singletons.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { setUpPackButton } from '../../ui/packButton.ts';
import { COLOUR } from '../../ui/style.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import type { Forge } from './forge.ts';
import type { ForgeParts } from './forgeLayout.ts';
import { ForgeSlot } from './forgeSlot.ts';
import {
  ACTIVATION_PRICE,
  activate,
  buildTower,
  isActivated,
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
  const hasNoTower = boxData.haveBoxType3.length === 0 && boxData.mapBox.every(({ type }) => type !== 3);
  if (hasNoTower && shownBestStage() < 500 && decodeNum(userData.suiPian) < 300) offerPack('towerPack');
}

/** Returns the text of the main button. */
function actionText(slot: ListedPiece | undefined): string {
  if (!slot) return '建造';
  return isActivated(slot.record) ? '进阶' : '激活';
}

/** Returns the text of a row without a skill, which tells how to get one. */
const emptyText = (place: SkillPlace): string =>
  place === 0 ? '激活后获得主技能' : `第${ORDINALS[place - 1]}副技能未开启，需品阶${GRADES[place - 1]}`;

/** The tower tab of the forge, where towers are built, activated and upgraded and their skills re-rolled. */
export class TowerPage {
  readonly node: Node;
  readonly slotView: ForgeSlot;
  readonly #parts: ForgeParts;
  readonly #forge: Forge;
  readonly #view = new TowerView(TOWER_SCALE);
  readonly #lights = new MergeLights();
  /** The skills displayed last and the tower that they belong to; used to highlight changes. */
  #lastShown: { slot?: ListedPiece; skills: string[] } = { skills: [] };
  /** The button is disabled for a moment after a purchase. */
  #coolingDown = false;

  constructor(parts: ForgeParts, forge: Forge) {
    this.node = parts.towerNode;
    this.#parts = parts;
    this.#forge = forge;
    parts.towerPlace.add(this.#view);
    this.slotView = new ForgeSlot(this.#view, parts.towerHint, forge);
    setUpPackButton(parts.towerPack, 'towerPack');
    parts.helpBtn.tapped = () => Main.open('towerHelp');
    parts.overviewBtn.tapped = () => Main.open('towerOverview');
    for (const place of PLACES) {
      this.#row(place).washBtn.tapped = () => {
        if (forge.slot && !forge.busy) Main.open('towerWash', forge.slot, place);
      };
    }
    // Popups can also change the tower and the player's currencies.
    watchRecords(
      this.node,
      () => JSON.stringify([forge.slot?.record, PlayerInfo.userData.suiPian, PlayerInfo.userData.diamond]),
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
      towerName.colour = COLOUR.positiveOnDark;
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
    const role = skillRoleAt(place);
    row.show(skillText(skill, role, lv), skillColour(skill, role), true);
    if (place > 0) return;
    const { talouMaxLv } = Global;
    row.next = lv < talouMaxLv ? `进阶后提升至${skillShare((skill[1] * (lv + 1)) / talouMaxLv)}` : '该塔品阶已达到满级';
  }

  /** Shows the next possible upgrade on the button, and in the bar how much of its price the player has. */
  #showAction(): void {
    const { slot } = this.#forge;
    const { foot, progress, progressIcon } = this.#parts;
    const { diamond, suiPian } = PlayerInfo.userData;
    // Activating a tower costs diamonds, building and upgrading one costs fragments.
    const activates = slot !== undefined && !isActivated(slot.record);
    const hasMaxGrade = !activates && slot?.record.lv === Global.talouMaxLv;
    const owned = decodeNum(activates ? diamond : suiPian);
    const price = activates ? ACTIVATION_PRICE : getSuiPianNeed(slot?.record.lv ?? 0);
    foot.main.text = actionText(slot);
    foot.main.enabled = !hasMaxGrade && !this.#coolingDown;
    progressIcon.picture = activates ? 'icon/diamond' : 'icon/fragment';
    progress.share = hasMaxGrade ? 1 : owned / price;
    progress.text = hasMaxGrade ? String(owned) : `${owned}/${price}`;
  }

  #startCooldown(): void {
    this.#coolingDown = true;
    after(COOLDOWN, () => {
      this.#coolingDown = false;
      if (this.#forge.tab === 'towers') this.#showAction();
    });
  }

  /** Builds a tower or, if there is one in the slot, activates or upgrades it. */
  runAction(): void {
    const { slot } = this.#forge;
    if (!slot) this.#build();
    else if (!isActivated(slot.record)) {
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
    this.slotView.dropIn();
    composeBoxs.updateSwitchLb();
    GameAudio?.playEff('buy');
    tip('建造成功');
  }
}
