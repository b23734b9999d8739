import type { Stage } from '../engine/stage.ts';
import { ADChannelConfig, CrossInterface } from '../host/kit.ts';
import { onTap } from '../ui/tap.ts';
import { help } from './helpTexts.ts';
import { openText } from './legalTexts.ts';
import type { StartParts } from './startLayout.ts';

/** The menu of the kit, which also says what of it there is. */
export function startMenu(parts: StartParts, stage: Stage): void {
  const { menu, more } = parts;
  const { sdkType, SDK_TYPE, isSpecialBag } = ADChannelConfig;
  menu.active = isSpecialBag !== 1;
  more.active = sdkType === SDK_TYPE.android ? CrossInterface.canShowApkMoreGame() : CrossInterface.isMutualPush();
  onTap(parts.privacy, () => CrossInterface.showQXTxtNode(0));
  onTap(parts.agreement, () => CrossInterface.showQXTxtNode(1));
  onTap(parts.age, () => CrossInterface.showQXTxtNode(2));
  onTap(parts.gift, () => CrossInterface.shortCut());
  onTap(more, () => CrossInterface.showMoreGame());
  onTap(parts.help, () => void openText(stage, help));
}
