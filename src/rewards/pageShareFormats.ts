import { askOnce } from '../host/askOnce.ts';
import { channel, type PageShare } from '../host/channel.ts';
import { services } from '../host/services.ts';
import type { ShareMessage, ShareResult, Sharing } from '../host/sharing.ts';
import { settings } from '../settings.ts';
import { PlayerInfo } from '../singletons.ts';
import { randomShareText, SHARE_PICTURE } from './shareTexts.ts';

interface MessageFormat {
  message(shared: ShareMessage): object;
  /** Result to report after the call: these pages only report failures. */
  result: ShareResult;
  failure?: string;
}

const address = (file: string): string => new URL(file, location.href).href;

function invitationLink(): string {
  const link = new URL(location.href);
  link.searchParams.set('inviter', String(PlayerInfo.userData.id));
  return link.href;
}

/** Message formats of the pages that have their own way to share. */
const FORMATS: Record<PageShare, MessageFormat> = {
  wxPay: {
    message: ({ title, picture, query }) => ({ title, imageUrl: address(picture), query }),
    result: 'unknown',
  },
  4399: { message: () => ({}), result: 'sent' },
  yinfan: {
    message: ({ title, picture, query }) => ({
      quote: title,
      shareId: query.replace('inviter=', ''),
      thumbnail: address(picture),
    }),
    result: 'unknown',
    failure: '分享失败，请尝试重启',
  },
  lx: {
    message: () => ({
      shareType: 0,
      authorIcon: address('icon.png'),
      authorName: settings.title,
      link: invitationLink(),
      subject: '全新硬核塔防游戏',
      description: randomShareText(),
      icon: address(SHARE_PICTURE),
    }),
    result: 'sent',
  },
};

/** Returns the page's own way to share, if the channel has one and a service implements it. */
export function pageShare(): Pick<Sharing, 'share' | 'failure'> | undefined {
  const { shareBy } = channel;
  const { share } = services;
  if (!shareBy || !share) return undefined;
  const { message, result, failure } = FORMATS[shareBy];
  return {
    failure,
    share(shared, done) {
      let reported: ShareResult | undefined;
      const report = (outcome: ShareResult) => {
        // Only `unknown` can still change.
        if (reported && reported !== 'unknown') return;
        reported = outcome;
        done(outcome);
      };
      askOnce(
        (fail) => share(shareBy, message(shared), fail),
        () => report('failed'),
      );
      report(result);
    },
  };
}
