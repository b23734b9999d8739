import type { WindowKind } from '../../contracts/windows.ts';
import { onTap } from '../../ui/tap.ts';
import { yesNoLayout } from './yesNoLayout.ts';

export interface Question {
  title: string;
  text: string;
  /** Text of the confirm button. "确定" by default. */
  yes?: string;
  /** Smaller text below the question. */
  note?: string;
  /** Both are called after the dialog has closed. */
  onYes?(): void;
  onNo?(): void;
  /** Adds a box with which the player can turn the question off for the future. The dialog stays open. */
  onMute?(): void;
}

export const yesOrNo: WindowKind<[question: Question]> = {
  bundles: ['shared'],
  single: true,
  make({ onYes, onNo, onMute, ...texts }) {
    const { node, parts } = yesNoLayout({ ...texts, onMute });
    parts.yes.tapped = () => node.close(onYes);
    parts.no.tapped = () => node.close(onNo);
    if (onMute) {
      onTap(parts.noTipBtn, () => {
        parts.noTipMark.picture = 'ui/check';
        onMute();
      });
    }
    return node;
  },
};
