import { settings } from '../settings.ts';
import type { Bridge, HostName } from './bridge.ts';
import { callService } from './services.ts';

export interface ShareMessage {
  title: string;
  /** URL of a picture. */
  picture: string;
  /** Parameters such as "inviter=id&key=value", which the game receives when a friend opens it. */
  query: string;
}

/**
 * `copied`: the text is in the clipboard, and the game must tell the player.
 * `unknown`: the host doesn't report the result. The game only notices when the player returns.
 */
export type ShareResult = 'sent' | 'copied' | 'unknown' | 'failed';

interface VideoMessage {
  title: string;
  text: string;
  query: string;
  /** Path of the recording. */
  path: string;
  topics: string[];
}

interface Recorder {
  start(seconds: number): void;
  stop(): void;
  onStop(listener: (path: string) => void): void;
}

export interface Sharing {
  share(message: ShareMessage, done: (result: ShareResult) => void): void;
  /** Message after a failed share, if it isn't the usual one; "" for none. */
  failure?: string;
  /** Only on hosts that can record the screen. */
  shareVideo?(video: VideoMessage, done: (result: 'sent' | 'failed') => void): void;
  recorder?: Recorder;
}

/**
 * Copies a text. Without https the browser's clipboard API isn't available; then the text is copied from a selected
 * field.
 */
async function copyText(text: string): Promise<boolean> {
  try {
    await navigator.clipboard.writeText(text);
    return true;
  } catch {
    const field = document.createElement('textarea');
    field.value = text;
    document.body.append(field);
    field.select();
    const copied = document.execCommand('copy');
    field.remove();
    return copied;
  }
}

async function shareFromPage({ title, query }: ShareMessage): Promise<ShareResult> {
  const url = new URL(location.origin + location.pathname);
  url.search = query;
  try {
    if (navigator.share) {
      await navigator.share({ title, url: url.href });
      return 'sent';
    }
  } catch (error) {
    // The player has cancelled.
    if (error instanceof DOMException && error.name === 'AbortError') return 'failed';
  }
  return (await copyText(`${title} ${url.href}`)) ? 'copied' : 'failed';
}

export const pageSharing: Sharing = {
  share(message, done) {
    shareFromPage(message).then(done);
  },
};

function findRecorder(bridge: Bridge): Recorder | undefined {
  const manager = bridge.getGameRecorderManager?.() ?? bridge.getVideoRecorderManager?.();
  return (
    manager && {
      start: (seconds) => manager.start({ duration: seconds }),
      stop: () => manager.stop(),
      onStop: (listener) => manager.onStop(({ videoPath }) => videoPath && listener(videoPath)),
    }
  );
}

const FAILURE_TEXTS: Partial<Record<HostName, string>> = { qq: '', tt: '', swan: '发送失败', bilibili: '发送失败' };

/** Adds the account of the person who promotes the game, if Toutiao's page has one. */
function withPromoter(query: string): string {
  const { globalData } = globalThis as { globalData?: Record<'shareUserId' | 'mId' | 'bindFlag' | 'wxId', unknown> };
  if (!globalData) return query;
  const { shareUserId, mId, bindFlag, wxId } = globalData;
  const promoter = new URLSearchParams({ shareUserId: `${shareUserId}`, mId: `${mId}`, goodsId: '0' });
  const queryStr = `${query}&${promoter}`;
  callService((to) => to.errorReport('tuiWaShare', { queryStr, shareUserId, mId, bindFlag, wxId }));
  return queryStr;
}

/** Adds the branch id directly after the inviter, which is the first parameter. */
const withBranch = (query: string): string =>
  settings.wxBranch ? query.replace(/(?=&)|$/, () => `&wxgamebranchid=${settings.wxBranch}`) : query;

/** Downloads a picture before sharing, because some hosts only accept local files. */
function downloadPicture(bridge: Bridge, picture: string, then: (file: string) => void, fail: () => void): void {
  const url = new URL(picture, location.href).href;
  const success = ({ statusCode = 0, tempFilePath = '' }) => statusCode === 200 && then(tempFilePath);
  if (bridge.downloadFile) bridge.downloadFile({ url, success, fail });
  else then(picture);
}

export function bridgeSharing(name: HostName, bridge: Bridge): Sharing {
  const sharing: Sharing = {
    failure: FAILURE_TEXTS[name],
    share({ title, picture, query }, done) {
      // Quick games can't share, but the player should get the reward anyway.
      if (!bridge.shareAppMessage) return done('sent');
      const message = { title, imageUrl: picture, query };
      if (name === 'wx') {
        bridge.shareAppMessage({ ...message, query: withBranch(query) });
        done('unknown');
        return;
      }
      const fail = () => done('failed');
      const send = (changes = {}) =>
        bridge.shareAppMessage!({ ...message, ...changes, success: () => done('sent'), fail });
      if (name === 'tt') send({ query: withPromoter(query) });
      else if (name === 'bilibili') {
        const words = { title: settings.title, subtitle: title };
        downloadPicture(bridge, picture, (imageUrl) => send({ ...words, imageUrl }), fail);
      } else send();
    },
    recorder: findRecorder(bridge),
  };
  if (name === 'tt') {
    sharing.shareVideo = ({ title, text, query, path, topics }, done) =>
      bridge.shareAppMessage?.({
        channel: 'video',
        title,
        desc: text,
        query: withPromoter(query),
        extra: { videoPath: path, videoTopics: topics },
        success: () => done('sent'),
        fail: () => done('failed'),
      });
  } else if (bridge.shareVideo) {
    sharing.shareVideo = ({ title, query, path }, done) =>
      bridge.shareVideo!({
        title: `#${title} 暴爽放置合成塔防`,
        query,
        videoPath: path,
        success: () => done('sent'),
        fail: () => done('failed'),
      });
  }
  return sharing;
}
