import type { ListedPiece } from '../../contracts/battlePage.ts';
import { itemCount } from '../../core/bag.ts';
import { checkConnect } from '../../core/connection.ts';
import { spend } from '../../core/costs.ts';
import type { TowerSkill } from '../../core/records.ts';
import { tip } from '../../core/tip.ts';
import { talouName } from '../../data/towers.ts';
import type { Label } from '../../engine/label.ts';
import { tween } from '../../engine/tween.ts';
import { composeBoxs, GameAudio, Main } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { TextPopup } from '../../ui/textPopup.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { sumTowers } from '../towerBuffs.ts';
import { offerMissingItem } from './forgePieces.ts';
import { activationPopup, batchPopup, DEW, oddsPopup, overviewPopup, TOWER_HELP, washPopup } from './forgePopups.ts';
import { type BatchFilter, cannonsMatching, fragmentsFor, recycle } from './recycling.ts';
import {
  activate,
  drawSkill,
  replaceSkill,
  type SkillPlace,
  type SkillRole,
  skillAt,
  skillColour,
  skillRoleAt,
  skillText,
  towerOf,
} from './towers.ts';
import { TowerView } from './towerView.ts';

export function forgeOdds(): GameWindow | undefined {
  return oddsPopup().node;
}

export function towerHelp(): GameWindow | undefined {
  return new TextPopup('塔楼说明', TOWER_HELP);
}

export function towerOverview(): GameWindow | undefined {
  return overviewPopup(sumTowers()).node;
}

/* Batch recycling */

/** Opens the popup that recycles all cannons with the selected stars and types. */
export function forgeBatch(): GameWindow | undefined {
  const { node, parts } = batchPopup();
  const { star1, star2, star3, star4, star5, light, shadow, total, okBtn } = parts;
  const stars = [star1, star2, star3, star4, star5];
  const filter = (): BatchFilter => ({
    stars: new Set(stars.flatMap((choice, index) => (choice.on ? [index + 1] : []))),
    types: new Set([light, shadow].flatMap((choice, index) => (choice.on ? [(index + 1) as 1 | 2] : []))),
  });
  /** The cannons that the popup has counted. Exactly these are recycled. */
  let batch: readonly ListedPiece[] = [];
  const updateBatch = () => {
    batch = cannonsMatching(filter());
    const fragments = batch.reduce((sum, { record }) => sum + fragmentsFor(record), 0);
    total.text = `当前选中${batch.length}个炮台，可回收${fragments}碎片`;
    okBtn.enabled = fragments > 0;
  };
  for (const choice of [...stars, light, shadow]) choice.changed = updateBatch;
  const recycleBatch = () => {
    const { fragments, crystals } = recycle(batch);
    if (fragments === 0) {
      tip('没有符合条件的炮台');
      return;
    }
    GameAudio?.playEff('coin');
    composeBoxs.redraw();
    tip(`回收成功，获得${fragments}碎片!${crystals ? '炮台的装备已返还' : ''}`, { timeScale: 2 });
    updateBatch();
  };
  okBtn.tapped = () =>
    Main.open('yesOrNo', {
      title: '确定回收',
      text: '确认回收后，所选择的炮台都会转化为炮台碎片，此过程不可逆，请慎重选择！',
      yes: '确认回收',
      onYes: recycleBatch,
    });
  updateBatch();
  return node;
}

/* Tower activation */

/** Shows a tower that has just been activated. The player can pay to draw its kind and skills again. */
export function towerActivation(tower: ListedPiece): GameWindow | undefined {
  const { node, parts } = activationPopup();
  const { towerPlace, towerName, skill, againBtn, takeBtn } = parts;
  const view = towerPlace.add(new TowerView(1.5));
  const lights = new MergeLights();
  const show = () => {
    const mainSkill = skillAt(tower.record, 0)!;
    view.tower = tower;
    towerName.text = talouName[towerOf(tower.record).t];
    skill.text = skillText(mainSkill, 'main', tower.record.lv);
    skill.colour = skillColour(mainSkill, 'main');
    // Give the player time to read the result before an accidental tap.
    for (const button of [againBtn, takeBtn]) button.ignoreTapsFor(1);
  };
  takeBtn.tapped = () => node.close();
  againBtn.tapped = () => {
    if (!activate(tower)) return;
    GameAudio?.playEff('shengxing');
    show();
    lights.flash(0, 0, view);
  };
  show();
  return node;
}

/* Re-rolling a tower skill with dew */

const TITLES = ['主', '第一副', '第二副', '第三副'];
/** Y position of the old skill before the first re-roll, centred in the space for both skills. */
const MIDDLE = 168;

type WashParts = ReturnType<typeof washPopup>['parts'];

/** Hides the space for the new skill and centres the old one. Returns a function that makes space for the new skill. */
function hideNewSkill({ oldSkill, newSkill, arrow }: WashParts): () => void {
  const [oldStrip, newStrip] = [oldSkill.parent!, newSkill.parent!];
  const finalY = oldStrip.y;
  oldStrip.y = MIDDLE;
  newStrip.active = false;
  arrow.active = false;
  return () => {
    newStrip.active = true;
    arrow.active = true;
    tween(oldStrip).to(0.3, { y: finalY }, 'quadOut').start();
  };
}

/** Lets the player choose between normal and premium dew, and shows how much of each is left. */
function setUpDewChoice(popup: GameWindow, parts: WashParts, role: SkillRole): void {
  const { normal, premium, normalCount, premiumCount } = parts;
  const [normalDew, premiumDew] = DEW[role];
  const selectDew = (isPremium: boolean) => {
    normal.on = !isPremium;
    premium.on = isPremium;
  };
  normal.changed = () => selectDew(false);
  premium.changed = () => selectDew(true);
  selectDew(false);
  watchRecords(
    popup,
    () => `${itemCount(normalDew)} ${itemCount(premiumDew)}`,
    () => {
      normalCount.text = `剩余${itemCount(normalDew)}`;
      premiumCount.text = `剩余${itemCount(premiumDew)}`;
      // If the player has only one kind of dew left, select it.
      const hasPremium = itemCount(premiumDew) > 0;
      if (itemCount(normalDew) > 0 !== hasPremium) selectDew(hasPremium);
    },
  );
}

/** Consumes one dew and saves. Returns false if the player is offline or has no dew; the latter also opens an offer. */
function spendDew(dew: (typeof DEW)[SkillRole][number]): boolean {
  if (itemCount(dew) < 1) {
    offerMissingItem(dew);
    return false;
  }
  if (checkConnect() || !spend({ kind: 'item', id: dew, num: 1 })) return false;
  Main.netSaveData(true);
  return true;
}

/** Turns the cancel button into the one that confirms the new skill. */
function offerReplacement({ okBtn }: WashParts): void {
  okBtn.text = '确认替换';
  okBtn.colour = 'green';
  okBtn.ignoreTapsFor(0.7);
}

/** Opens the popup that draws another skill for a tower. The old skill stays until the player confirms the new one. */
export function towerWash(tower: ListedPiece, place: SkillPlace): GameWindow | undefined {
  const role = skillRoleAt(place);
  const { record } = tower;
  const current = skillAt(record, place)!;
  /** The last skill that was drawn; undefined before the first re-roll. */
  let drawn: TowerSkill | undefined;
  const { node, parts } = washPopup(role);
  const { oldSkill, newSkill, premium, washBtn, okBtn } = parts;
  node.title = `洗练${TITLES[place]}技能`;

  const showSkill = (label: Label, skill: TowerSkill) => {
    label.text = skillText(skill, role, record.lv);
    label.colour = skillColour(skill, role);
  };
  showSkill(oldSkill, current);
  const makeSpaceForNewSkill = hideNewSkill(parts);
  setUpDewChoice(node, parts, role);

  washBtn.tapped = () => {
    const isPremium = premium.on;
    if (!spendDew(DEW[role][isPremium ? 1 : 0])) return;
    GameAudio?.playEff('buy');
    if (!drawn) makeSpaceForNewSkill();
    // Give the player time to read the new skill before another re-roll replaces it.
    washBtn.ignoreTapsFor(0.3);
    drawn = drawSkill(towerOf(record).t, role, isPremium);
    showSkill(newSkill, drawn);
    tween(newSkill.parent!).set({ scale: 0.7 }).to(0.25, { scale: 1 }, 'backOut').start();
    if (drawn[0] === current[0]) tip('随机到了同类型技能');
    offerReplacement(parts);
  };
  okBtn.tapped = () => {
    if (drawn) {
      replaceSkill(tower, place, drawn);
      tip('变更成功');
    }
    node.close();
  };
  return node;
}
