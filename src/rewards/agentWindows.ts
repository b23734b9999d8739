import type { WindowKind } from '../contracts/windows.ts';
import { custom } from '../engine/tree.ts';
import { callService } from '../host/services.ts';
import { settings } from '../settings.ts';
import { Share } from '../singletons.ts';
import { Button, MAIN } from '../ui/button.ts';
import { type OfferLook, offerParts, offerPopup, offerRows } from '../ui/offer.ts';
import { onPanel } from '../ui/popup.ts';

/** A popup with one button, for channels whose agent has its own way to follow and share the game. */
function agentWindow(look: Omit<OfferLook, 'height'>, text: string) {
  const { node, parts } = onPanel(
    'popup',
    offerPopup(look),
    ...offerParts(look),
    custom('doBtn', new Button(text, MAIN), { y: offerRows().foot }),
  );
  return { node, button: parts.doBtn };
}

/** Invites the player to follow the game's account for news. */
export const creazyGameGuanzhu: WindowKind = {
  bundles: ['shared'],
  button: 'followBtn',
  make() {
    const look = {
      title: '关注我们',
      picture: 'prize/stars',
      mood: 'sun',
      text: '新活动、新玩法，关注后第一时间知道',
    } as const;
    const { node, button } = agentWindow(look, '查看二维码');
    button.tapped = () => callService((to) => to.showFollowCode());
    return node;
  },
};

/** Explains how to share with the agent's own menu. It doesn't report shares, so the player confirms them. */
export const creazyGameGuide: WindowKind = {
  bundles: ['shared'],
  make() {
    const text = `打开平台菜单，选择分享\n把${settings.title}发给好友`;
    const { node, button } = agentWindow({ title: '分享给好友', picture: 'prize/gift', mood: 'sky', text }, '我已分享');
    button.tapped = () => node.close(() => Share.share(undefined, { alreadyShared: true }));
    return node;
  },
};
