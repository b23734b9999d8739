import { advancePass } from '../../core/battlePass.ts';
import { notSoldText } from '../../core/selling.ts';
import { tip } from '../../core/tip.ts';
import { GameAudio, Global, Main } from '../../singletons.ts';
import { isAdvanced } from './levels.ts';

const CARD_NEEDED_TEXT = '进阶需要消耗1张进阶战令卡';

/** Uses a card to unlock the advanced rewards. Without a card, offers to open the shop. */
export function unlockAdvanced(closeWindow: () => void): void {
  // Ignore a second tap: the first one has already unlocked them.
  if (isAdvanced()) return;
  if (advancePass()) {
    GameAudio?.playEff('shengxing');
    tip('解锁成功');
  } else if (Global.payGame && Global.cantPay) tip(notSoldText());
  else Main.open('itemNotEnough', `${CARD_NEEDED_TEXT}\n是否前往购买`, 'welfare', closeWindow);
}
