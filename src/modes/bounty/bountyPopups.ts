import { itemCount } from '../../core/bag.ts';
import { tip } from '../../core/tip.ts';
import { GameAudio } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import { type Paragraphs, TextPopup } from '../../ui/textPopup.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { addBountyLayout } from './bountyLayout.ts';
import { useLetter } from './bountyRules.ts';
import { LETTERS, STAR_ODDS } from './bountyTables.ts';

const HELP: Paragraphs = [
  [
    '【玩法】',
    '每天0点会产生7条悬赏令，玩家可选择接受满意的悬赏令，也可以选择刷新当前未接受的悬赏令。每条悬赏令有相应的星级难度，对应的奖励也不同。接受悬赏令后仅需要等待相应的时间，倒计时结束后即可领取奖励。',
  ],
  ['【月度奖励】', '30天期限时间内完成指定星级悬赏数后，可领取月度奖励，时间到期后将会重置。'],
  [
    '【刷新】',
    '每日0点后，未接受的悬赏令将会自动刷新，若刷新的悬赏令不足7条，则会补充到7条。手动刷新仅重置未接受的悬赏令。',
  ],
  ['【概率】', `1星～7星悬赏令出现概率为：${STAR_ODDS.map((odds) => `${odds}%`).join('/')}。`],
  ['【其他】', '可使用“初级悬赏”或“高级悬赏”来额外增加悬赏任务，同时可存在悬赏令上限为20个。'],
];

export function bountyHelp(): GameWindow | undefined {
  return new TextPopup('系统说明', HELP);
}

/** Opens the popup in which players use letters to get additional bounties. */
export function bountyAdd(): GameWindow | undefined {
  const { node, parts } = addBountyLayout();
  for (const letter of ['junior', 'senior'] as const) {
    watchRecords(
      node,
      () => itemCount(LETTERS[letter].id),
      (held) => {
        parts[`${letter}Count`].text = `持有数：${held}`;
      },
    );
    parts[letter].tapped = () => {
      const refusal = useLetter(letter);
      if (!refusal) GameAudio?.playEff('buy');
      tip(refusal ?? '使用成功');
    };
  }
  node.newDay = () => node.close();
  return node;
}
