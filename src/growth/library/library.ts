import { canPay } from '../../core/costs.ts';
import { NumMath } from '../../core/numMath.ts';
import { tip } from '../../core/tip.ts';
import {
  bottom,
  boxsMap,
  bullets,
  composeBoxs,
  GameAudio,
  game,
  Main,
  monsters,
  PlayerInfo,
  stageAct,
} from '../../singletons.ts';
import { FullScreenWindow } from '../../ui/fullScreenWindow.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { MergeLights } from '../../ui/mergeLights.ts';
import { onTap } from '../../ui/tap.ts';
import { TextPopup } from '../../ui/textPopup.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { kindOfSlot } from '../cannon/equippedCrystals.ts';
import { popIn } from '../popIn.ts';
import { crystalTexts } from './crystalTexts.ts';
import { arrangeLibrary, LIBRARY_HELP, type LibraryParts, libraryLayout } from './libraryLayout.ts';
import {
  CRYSTALS_PER_MERGE,
  canMerge,
  canMergeAny,
  hasCrystals,
  heldCrystals,
  MAX_GRADE,
  mergeAll,
  mergeOnce,
  mergePrice,
  planMerges,
} from './merging.ts';

/** Clears the battlefield, which stays empty while the library is open. */
function clearBattlefield(): void {
  if (bottom.rainbowing) bottom.hideRainbow();
  composeBoxs.clsSelect();
  monsters.clsAll();
  bullets.clsBullets();
  stageAct.clsTip();
}

function restartWave(): void {
  monsters.setStageMonsterList();
  boxsMap.resetFQ();
}

/** Returns the text that replaces the crystal of the next grade. */
function emptyResultText(kind: number, grade: number | undefined): string {
  if (grade === undefined) return hasCrystals(kind) ? '请选择' : '';
  return grade === MAX_GRADE ? '未开放' : '';
}

/** Updates the merge box: the selected crystal, the crystal that three of them make, and the price. */
function showMerge(parts: LibraryParts, kind: number, grade: number | undefined): void {
  const next = grade === undefined || grade === MAX_GRADE ? undefined : grade + 1;
  const hasAny = hasCrystals(kind);
  parts.lack.active = !hasAny && grade === undefined;
  parts.foot.main.enabled = hasAny;
  parts.foot.second.enabled = hasAny;
  parts.toHint.text = emptyResultText(kind, grade);
  const sides = [
    [grade, parts.from, parts.fromName],
    [next, parts.to, parts.toName],
  ] as const;
  for (const [shownGrade, cell, name] of sides) {
    cell.active = shownGrade !== undefined;
    name.text = shownGrade === undefined ? '' : crystalTexts(kind, shownGrade).name;
    if (shownGrade !== undefined) cell.show({ kind, grade: shownGrade });
  }
  parts.needs.active = next !== undefined;
  if (grade === undefined || next === undefined) return;
  const held = heldCrystals(kind, grade);
  parts.progress.share = held / CRYSTALS_PER_MERGE;
  parts.progress.text = `${held}/${CRYSTALS_PER_MERGE}`;
  const price = mergePrice(grade);
  const { money } = PlayerInfo.userData;
  parts.cost.show(NumMath.numToString(money), NumMath.numToString(price), canPay({ kind: 'gold', num: price }));
}

export function crystalHelp(): GameWindow | undefined {
  return new TextPopup('装备说明', LIBRARY_HELP);
}

/** Opens the crystal library, where three crystals of a grade and some gold make one of the next grade. */
export function equipWindow(): GameWindow | undefined {
  // Don't interrupt flying rewards, the defeat animation or a popup that the next wave waits for.
  if (game.gifting || game.gameOver || monsters.pauseStage) return undefined;
  const { node, parts } = libraryLayout();
  const window = new FullScreenWindow(node, (space) => arrangeLibrary(parts, space));
  const { tabs, grades, foot } = parts;
  const gradeLights = grades.add(new MergeLights());
  const mergeLights = parts.to.parent!.add(new MergeLights());
  let kind = kindOfSlot(0);
  /** The selected grade. */
  let selected: number | undefined;

  function update(): void {
    for (const [grade, cell] of grades.items.entries()) {
      cell.show(kind, grade, heldCrystals(kind, grade), canMerge(kind, grade));
      cell.chosen = grade === selected;
    }
    showMerge(parts, kind, selected);
    for (let tab = 0; tab < 4; tab++) tabs.point(tab, kindOfSlot(tab) !== kind && canMergeAny(kindOfSlot(tab)));
    const { total, cost } = planMerges(kind);
    parts.allCost.active = total > 0;
    parts.allCost.text = NumMath.numToString(cost);
  }
  watchRecords(window, () => JSON.stringify([PlayerInfo.userData.bag.equips, PlayerInfo.userData.money]), update);

  /** Selects the lowest grade that can be merged, otherwise the highest grade that the player has. */
  function selectGrade(): void {
    const allGrades = grades.items.map((_, grade) => grade);
    selected =
      allGrades.find((grade) => canMerge(kind, grade)) ?? allGrades.findLast((grade) => heldCrystals(kind, grade) > 0);
  }
  selectGrade();
  update();
  tabs.onChoose = (tab) => {
    kind = kindOfSlot(tab);
    selectGrade();
    update();
  };
  for (const [grade, cell] of grades.items.entries()) {
    cell.tapped = () => {
      selected = grade;
      update();
    };
  }
  onTap(parts.from, () => Main.open('crystalDetails', kind, selected!));
  onTap(parts.to, () => Main.open('crystalDetails', kind, selected! + 1));

  foot.main.tapped = () => {
    const refusal = selected === undefined ? '请先选择目标' : mergeOnce(kind, selected);
    if (refusal) return tip(refusal);
    GameAudio?.playEff('buy');
    popIn(parts.to, mergeLights);
    popIn(grades.items[selected! + 1], gradeLights);
  };
  foot.second.tapped = () => {
    const { total, times } = mergeAll(kind);
    if (total === 0) return tip('暂无符合材料条件的目标');
    GameAudio?.playEff('buy');
    for (const [grade, merges] of times.entries()) {
      // Skip crystals that were immediately merged into the next grade.
      if (merges > 0 && heldCrystals(kind, grade + 1) > 0) popIn(grades.items[grade + 1], gradeLights);
    }
    tip(`合成成功${total}次`);
  };

  parts.helpBtn.tapped = () => Main.open('crystalHelp');
  onTap(parts.closeBtn, () => window.close());
  clearBattlefield();
  window.onClosed(restartWave);
  return window;
}
