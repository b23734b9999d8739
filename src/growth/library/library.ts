import { canPay } from '../../core/costs.ts';
import { NumMath } from '../../core/numMath.ts';
import { tip } from '../../core/tip.ts';
import type { Node } from '../../engine/node.ts';
import { stopTweens, tween } from '../../engine/tween.ts';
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
import { TextView } from '../../ui/textView.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { kindOfSlot } from '../cannon/crystalPickerRules.ts';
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

/** Clears the battlefield while the library is open. Returns a function that restarts the current wave. */
function leaveBattle(): () => void {
  if (bottom.rainbowing) bottom.hideRainbow();
  composeBoxs.clsSelect();
  monsters.clsAll();
  bullets.clsBullets();
  stageAct.clsTip();
  return () => {
    monsters.setStageMonsterList();
    boxsMap.resetFQ();
  };
}

/** Updates the merge box: the selected crystal, the crystal that three of them make, and the price. */
function showMerge(parts: LibraryParts, kind: number, grade: number | undefined): void {
  const next = grade === undefined || grade === MAX_GRADE ? undefined : grade + 1;
  const none = !hasCrystals(kind);
  parts.lack.active = none && grade === undefined;
  parts.foot.main.enabled = !none;
  parts.foot.second.enabled = !none;
  parts.toHint.text = grade === undefined ? (none ? '' : '请选择') : next === undefined ? '未开放' : '';
  const sides = [
    [grade, parts.from, parts.fromName],
    [next, parts.to, parts.toName],
  ] as const;
  for (const [shown, cell, name] of sides) {
    cell.active = shown !== undefined;
    name.text = shown === undefined ? '' : crystalTexts(kind, shown).name;
    if (shown !== undefined) cell.show({ kind, grade: shown });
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

/** Plays the pop-in effect of a new crystal. */
function popIn(node: Node, lights: MergeLights): void {
  stopTweens(node);
  node.scale = 1.3;
  tween(node).to(0.25, { scale: 1 }, 'backOut').start();
  lights.flash(node.x, node.y);
}

export function crystalHelp(): GameWindow | undefined {
  return new TextView('装备说明', LIBRARY_HELP);
}

/** Opens the crystal library, where three crystals of a grade and some gold make one of the next grade. */
export function equipWindow(): GameWindow | undefined {
  // Don't interrupt flying rewards, the defeat animation or a popup that the next wave waits for.
  if (game.gifting || game.gameOver || monsters.pauseStage) return undefined;
  const { node, parts } = libraryLayout();
  const room = new FullScreenWindow(node, (space) => arrangeLibrary(parts, space));
  const { tabs, grades, foot } = parts;
  const gradeLights = grades.add(new MergeLights());
  const mergeLights = parts.to.parent!.add(new MergeLights());
  let kind = kindOfSlot(0);
  let chosen: number | undefined;

  function show(): void {
    for (const [grade, cell] of grades.items.entries()) {
      cell.show(kind, grade, heldCrystals(kind, grade), canMerge(kind, grade));
      cell.chosen = grade === chosen;
    }
    showMerge(parts, kind, chosen);
    for (let tab = 0; tab < 4; tab++) tabs.point(tab, kindOfSlot(tab) !== kind && canMergeAny(kindOfSlot(tab)));
    const { total, cost } = planMerges(kind);
    parts.allCost.active = total > 0;
    parts.allCost.text = NumMath.numToString(cost);
  }
  watchRecords(room, () => JSON.stringify([PlayerInfo.userData.bag.equips, PlayerInfo.userData.money]), show);

  /** Selects the lowest grade that can be merged, otherwise the highest grade that the player has. */
  function choose(): void {
    const all = grades.items.map((_, grade) => grade);
    chosen = all.find((grade) => canMerge(kind, grade)) ?? all.findLast((grade) => heldCrystals(kind, grade) > 0);
  }
  choose();
  show();
  tabs.onChoose = (tab) => {
    kind = kindOfSlot(tab);
    choose();
    show();
  };
  for (const [grade, cell] of grades.items.entries()) {
    cell.tapped = () => {
      chosen = grade;
      show();
    };
  }
  onTap(parts.from, () => Main.open('crystalDetails', kind, chosen!));
  onTap(parts.to, () => Main.open('crystalDetails', kind, chosen! + 1));

  foot.main.tapped = () => {
    const refusal = chosen === undefined ? '请先选择目标' : mergeOnce(kind, chosen);
    if (refusal) return tip(refusal);
    GameAudio?.playEff('buy');
    popIn(parts.to, mergeLights);
    popIn(grades.items[chosen! + 1], gradeLights);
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
  onTap(parts.closeBtn, () => room.close());
  room.onClosed(leaveBattle());
  return room;
}
