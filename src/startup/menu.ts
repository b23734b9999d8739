/*
 * Decides which entries of the start scene's menu are visible and what a tap on each one opens.
 * Loading calls this after kit.init(), since the answers of the kit are read right away.
 */
import { runSafely } from '../engine/failures.ts';
import type { Stage } from '../engine/stage.ts';
import { ADChannelConfig, kit } from '../host/kit.ts';
import { onTap } from '../ui/tap.ts';
import { help } from './helpTexts.ts';
import { openText } from './legalTexts.ts';
import type { StartParts } from './startLayout.ts';

/** Connects the menu of the start scene with the kit, which also decides what is visible. */
export function startMenu(parts: StartParts, stage: Stage): void {
  const { menu, more } = parts;
  const { sdkType, SDK_TYPE, isSpecialBag } = ADChannelConfig;
  menu.active = isSpecialBag !== 1;
  // Hidden first, so that the link stays hidden if the kit call below throws before the
  // assignment.
  more.active = false;
  runSafely(() => {
    more.active = sdkType === SDK_TYPE.android ? kit.canShowApkMoreGame() : kit.isMutualPush();
  });
  runSafely(() => {
    if (!kit.isShortCutGift()) return;
    parts.shortCut.picture = 'start/gift';
    parts.shortCutLb.text = '入口有礼';
  });
  // The numbers are positions in the list that registerLegalTexts builds: 0 privacy, 1 agreement,
  // 2 age. Keep both in step.
  onTap(parts.privacy, () => kit.showQXTxtNode(0));
  onTap(parts.agreement, () => kit.showQXTxtNode(1));
  onTap(parts.age, () => kit.showQXTxtNode(2));
  onTap(parts.shortCut, () => kit.shortCut());
  onTap(more, () => kit.showMoreGame());
  onTap(parts.help, () => void openText(stage, help()));
}
