import type { StoreTab } from '../contracts/store.ts';
import type { WindowKind } from '../contracts/windows.ts';
import { Store } from '../singletons.ts';
import { notEnoughLayout } from './notEnoughLayout.ts';

/** Something is missing that the store has; whoever goes there leaves the room that asked for it. */
export const itemNotEnough: WindowKind<[text: string, tab: StoreTab, leave?: () => void]> = {
  bundles: ['shared'],
  make(text, tab, leave) {
    const { node, parts } = notEnoughLayout();
    parts.text.text = text;
    parts.goBtn.tapped = () =>
      node.close(() => {
        leave?.();
        Store?.show(tab);
      });
    return node;
  },
};
