import { custom, group, label, sprite } from '../engine/tree.ts';
import { kit, type LegalText } from '../host/kit.ts';
import { Button, MAIN } from '../ui/button.ts';
import { onPanel, Popup } from '../ui/popup.ts';
import { COLOUR, onPaper } from '../ui/style.ts';
import { onTap } from '../ui/tap.ts';

const link = <Name extends string>(name: Name, text: string, x: number) =>
  group(
    name,
    { x, y: 64, width: 220, height: 92 },
    label('', text, onPaper(38, COLOUR.emphasis)),
    sprite('', 'start/line', { y: -25, width: 152, height: 3, tint: 0xc4610a }),
  );

/** Uses only pictures of the `start` bundle, because the others may still be loading. */
const consentLayout = () =>
  onPanel(
    'choose',
    new Popup({ width: 640, height: 590, title: '开始之前', cross: false }),
    label('', '请先读一读这两份说明，\n同意后就可以开始游戏。', { ...onPaper(31), lineHeight: 1.45 }, { y: 176 }),
    link('chooseAgreement', '用户协议', -130),
    link('choosePrivacy', '隐私政策', 130),
    label('', '小朋友，请让家长来读，由家长决定。', onPaper(26, COLOUR.secondary), { y: -17 }),
    custom('agree', new Button('同意', MAIN), { y: -116 }),
    group('decline', { y: -222, width: 220, height: 80 }, label('', '不同意', onPaper(29, COLOUR.secondary))),
  );

/**
 * Asks the player, or a parent, to accept the legal texts. A player who declines stays in the start scene, and can be
 * asked again.
 */
export function askConsent(onAgreed: () => void): Popup {
  const { node, parts } = consentLayout();
  const open = (text: LegalText) => () => kit.showQXTxtNode(text);
  onTap(parts.choosePrivacy, open(0));
  onTap(parts.chooseAgreement, open(1));
  onTap(parts.decline, () => node.close());
  parts.agree.tapped = () => node.close(onAgreed);
  node.onClosed(() => node.destroy());
  return node;
}
