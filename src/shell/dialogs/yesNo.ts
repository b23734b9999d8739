import type { WindowKind } from '../../contracts/windows.ts';
import { onTap } from '../../ui/tap.ts';
import { yesNoLayout } from './yesNoLayout.ts';

export interface Question {
  title: string;
  text: string;
  /** On the button; "确定" where nothing better says what happens. */
  yes?: string;
  more?: string;
  /** What the player chose runs when the question has gone. */
  onYes?(): void;
  onNo?(): void;
  /** With it the player can ask never to be asked again; the question stays. */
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
