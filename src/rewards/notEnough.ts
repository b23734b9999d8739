import type { WindowKind } from '../contracts/windows.ts';
import { PAGE } from '../data/pages.ts';
import { bottom } from '../singletons.ts';
import { notEnoughLayout } from './notEnoughLayout.ts';

/** Something is missing that the store has; whoever goes there leaves the room that asked for it. */
export const itemNotEnough: WindowKind<[text: string, leave?: () => void]> = {
  bundles: ['shared'],
  make(text, leave) {
    const { node, parts } = notEnoughLayout();
    parts.text.text = text;
    parts.goBtn.tapped = () =>
      node.close(() => {
        leave?.();
        bottom.btnEvent(undefined, PAGE.store);
      });
    return node;
  },
};
