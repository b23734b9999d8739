/*
 * Runs the full-screen window in which crystals are merged into higher grades. Tabs choose the
 * kind and cells the grade; both end in one update method that redraws cells, merge box, red dots
 * and total cost from the player's records. Merging goes through the functions of merging.ts, and
 * the redraw afterwards comes from a watcher on bag and gold, not from the merge methods. Opening
 * the window clears the battlefield, and closing it sets the wave up again.
 */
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
  // The current fight is cleared, not paused, so closing the library has to be followed by
  // restartWave.
  if (bottom.rainbowing) bottom.hideRainbow();
  composeBoxs.clsSelect();
  monsters.clsAll();
  bullets.clsBullets();
  stageAct.clsTip();
}

/**
 * Counterpart of clearBattlefield, run when the library window has closed.
 */
function restartWave(): void {
  monsters.setStageMonsterList();
  boxsMap.resetFQ();
}

/** Returns the text that replaces the crystal of the next grade. */
function emptyResultText(kind: number, grade: number | undefined): string {
  // Without a selection, the request to choose appears only if there is a crystal of this kind to
  // choose.
  if (grade === undefined) return hasCrystals(kind) ? '请选择' : '';
  return grade === MAX_GRADE ? '未开放' : '';
}

/** Updates the merge box: the selected crystal, the crystal that three of them make, and the price. */
function showMerge(parts: LibraryParts, kind: number, grade: number | undefined): void {
  // Undefined both without a selection and at the highest grade. In the second case the source
  // crystal is still shown, but result, progress and price are not.
  const next = grade === undefined || grade === MAX_GRADE ? undefined : grade + 1;
  const hasAny = hasCrystals(kind);
  // Choosing a grade hides this notice even if the player holds no crystal of the kind, because
  // the merge box then shows that grade.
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
  // Progress and price keep their old values here, which doesn't matter because their group has
  // just been hidden.
  if (grade === undefined || next === undefined) return;
  const held = heldCrystals(kind, grade);
  parts.progress.share = held / CRYSTALS_PER_MERGE;
  parts.progress.text = `${held}/${CRYSTALS_PER_MERGE}`;
  const price = mergePrice(grade);
  const { money } = PlayerInfo.userData;
  // The price is shown even if the gold is insufficient; the last argument tells the display
  // whether it can be paid.
  parts.cost.show(NumMath.numToString(money), NumMath.numToString(price), canPay({ kind: 'gold', num: price }));
}

export function crystalHelp(): GameWindow | undefined {
  return new TextPopup('装备说明', LIBRARY_HELP);
}

/** The open library: the selected crystals, and the buttons that merge them. */
class Library {
  readonly window: GameWindow;
  readonly #parts: LibraryParts;
  readonly #gradeLights: MergeLights;
  readonly #mergeLights: MergeLights;
  #kind = kindOfSlot(0);
  /**
   * Index into the grade cells, counted from 0. Undefined if the player has nothing of the kind to
   * select.
   */
  #selectedGrade: number | undefined;

  constructor() {
    const { node, parts } = libraryLayout();
    this.#parts = parts;
    this.window = new FullScreenWindow(node, (space) => arrangeLibrary(parts, space));
    this.#gradeLights = parts.grades.add(new MergeLights());
    this.#mergeLights = parts.to.parent!.add(new MergeLights());
    // Merging changes both bag and gold, so this watcher refreshes the page after a merge. A
    // display that depends on other records would need them added to this key.
    watchRecords(
      this.window,
      () => JSON.stringify([PlayerInfo.userData.bag.equips, PlayerInfo.userData.money]),
      () => this.#update(),
    );
    this.#showKind(this.#kind);
    this.#connectSelection();
    parts.foot.main.tapped = () => this.#mergeSelected();
    parts.foot.second.tapped = () => this.#mergeAll();
    parts.helpBtn.tapped = () => Main.open('crystalHelp');
    onTap(parts.closeBtn, () => this.window.close());
  }

  #connectSelection(): void {
    const { tabs, grades, from, to } = this.#parts;
    tabs.onChoose = (tab) => this.#showKind(kindOfSlot(tab));
    for (const [grade, cell] of grades.items.entries()) {
      cell.tapped = () => {
        this.#selectedGrade = grade;
        this.#update();
      };
    }
    // The assertions rely on showMerge: the source cell is inactive without a selected grade, and
    // the result cell also at the highest grade.
    onTap(from, () => Main.open('crystalDetails', this.#kind, this.#selectedGrade!));
    onTap(to, () => Main.open('crystalDetails', this.#kind, this.#selectedGrade! + 1));
  }

  /** Shows the crystals of a kind. Selects the lowest grade that can be merged, otherwise the highest that is owned. */
  #showKind(kind: number): void {
    const allGrades = this.#parts.grades.items.map((_, grade) => grade);
    this.#kind = kind;
    // If grades 1 and 2 can be merged, 1 is selected. If none can and grades 0 and 3 are held, 3
    // is selected. This runs only when a kind is shown, so a merge that uses up the selected grade
    // doesn't move the selection.
    this.#selectedGrade =
      allGrades.find((grade) => canMerge(kind, grade)) ?? allGrades.findLast((grade) => heldCrystals(kind, grade) > 0);
    this.#update();
  }

  #update(): void {
    const { tabs, grades, allCost } = this.#parts;
    const kind = this.#kind;
    for (const [grade, cell] of grades.items.entries()) {
      cell.show(kind, grade, heldCrystals(kind, grade), canMerge(kind, grade));
      cell.chosen = grade === this.#selectedGrade;
    }
    showMerge(this.#parts, kind, this.#selectedGrade);
    // The open tab gets no dot, since its cells already show which grades can be merged.
    for (let tab = 0; tab < 4; tab++) tabs.showRedDot(tab, kindOfSlot(tab) !== kind && canMergeAny(kindOfSlot(tab)));
    const { total, cost } = planMerges(kind);
    allCost.active = total > 0;
    allCost.text = NumMath.numToString(cost);
  }

  #mergeSelected(): void {
    const grade = this.#selectedGrade;
    // A text means that nothing was merged. A missing selection also yields one, so the grade is
    // defined after the check below.
    const refusal = grade === undefined ? '请先选择目标' : mergeOnce(this.#kind, grade);
    if (refusal) {
      tip(refusal);
      return;
    }
    GameAudio?.playEff('buy');
    popIn(this.#parts.to, this.#mergeLights);
    this.#highlightGrade(grade! + 1);
  }

  #mergeAll(): void {
    const { total, times } = mergeAll(this.#kind);
    if (total === 0) {
      tip('暂无符合材料条件的目标');
      return;
    }
    GameAudio?.playEff('buy');
    // The index is the grade that was used up, so the result is one higher. If nine crystals of
    // grade 0 become three of grade 1 and then one of grade 2, grade 1 is empty again and only
    // grade 2 lights up.
    for (const [grade, merges] of times.entries()) {
      // Skip crystals that were immediately merged into the next grade.
      if (merges > 0 && heldCrystals(this.#kind, grade + 1) > 0) this.#highlightGrade(grade + 1);
    }
    tip(`合成成功${total}次`);
  }

  #highlightGrade(grade: number): void {
    popIn(this.#parts.grades.items[grade], this.#gradeLights);
  }
}

/** Opens the crystal library, where three crystals of a grade and some gold make one of the next grade. */
export function equipWindow(): GameWindow | undefined {
  // Don't interrupt flying rewards, the defeat animation or a popup that the next wave waits for.
  if (game.gifting || game.gameOver || monsters.pauseStage) return undefined;
  const { window } = new Library();
  // Comes after the check above, so that a refused opening leaves the running wave untouched.
  clearBattlefield();
  window.onClosed(restartWave);
  return window;
}
