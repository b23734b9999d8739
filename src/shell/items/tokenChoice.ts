import type { WindowKind } from '../../contracts/windows.ts';
import { spend } from '../../core/costs.ts';
import { tip } from '../../core/tip.ts';
import { ITEM } from '../../data/itemIds.ts';
import { Main } from '../../singletons.ts';
import { tokenLayout } from './tokenLayout.ts';

const HEART = { kind: 'item', id: ITEM.heart, num: 99 } as const;
const TOKENS = { god: ITEM.godToken, demon: ITEM.demonToken } as const;
type Token = keyof typeof TOKENS;

function exchange(token: Token): void {
  if (!spend(HEART)) {
    tip('深海之心不足');
    return;
  }
  Main.doGiftItem([{ kind: 'item', id: TOKENS[token], num: 1 }], { title: '兑换成功！' });
  Main.netSaveData(true);
}

/** Exchanges hearts of the deep sea for a god token or a demon token. */
export const tokenChoice: WindowKind = {
  bundles: ['shared'],
  make() {
    const { node, parts } = tokenLayout();
    let chosen: Token | undefined;
    for (const token of ['god', 'demon'] as const) {
      parts[token].tapped = () => {
        chosen = token;
        parts.god.chosen = token === 'god';
        parts.demon.chosen = token === 'demon';
      };
    }
    parts.cancel.tapped = () => node.close();
    parts.confirm.tapped = () => {
      const token = chosen;
      if (token) node.close(() => exchange(token));
      else tip('请选择信物');
    };
    return node;
  },
};
