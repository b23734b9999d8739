import type { WindowKind } from '../../contracts/windows.ts';
import { onTap } from '../../ui/tap.ts';
import { yesNoLayout } from './yesNoLayout.ts';

export interface Question {
  title: string;
  text: string;
  /** Text of the confirm button. "确定" by default. */
  yes?: string;
  more?: string;
  /** Both are called after the dialog has closed. */
  onYes?(): void;
  onNo?(): void;
  /** Adds a box with which the player can turn the question off for the future. The dialog stays open. */
  onQuiet?(): void;
}

export const yesOrNo: WindowKind<[question: Question]> = {
  bundles: ['shared'],
  single: true,
  make({ onYes, onNo, onQuiet, ...words }) {
    const { node, parts } = yesNoLayout({ ...words, onQuiet });
    parts.yes.tapped = () => node.close(onYes);
    parts.no.tapped = () => node.close(onNo);
    if (onQuiet) {
      onTap(parts.noTipBtn, () => {
        parts.noTipMark.picture = 'ui/check';
        onQuiet();
      });
    }
    return node;
  },
};
