/*
 * Carries out sharing and turns the host's different answers into one outcome: a message, the
 * daily record and the caller's `done`. If the host can't tell the result, the decision waits in
 * `shareCallBack` until `callBack` is called, and then depends on how long the player was away.
 * Recording is a separate path: `startRecord` clears the old file, the recorder's stop handler
 * stores the new one, and `shareVideo` sends it.
 */
import type { ShareApi, ShareOptions } from '../contracts/services.ts';
import { now } from '../core/now.ts';
import { tip } from '../core/tip.ts';
import { every } from '../engine/clock.ts';
import { channel } from '../host/channel.ts';
import { host } from '../host/index.ts';
import type { ShareResult } from '../host/sharing.ts';
import { settings } from '../settings.ts';
import { Net, PlayerInfo, publish } from '../singletons.ts';
import { updateInvitedFriends } from './invitedFriends.ts';
import { pageShare } from './pageShareFormats.ts';
import { randomShareText, SHARE_PICTURE } from './shareTexts.ts';

const TOPICS = [settings.title, '放置合成小游戏'];

/** Maximum length of a recording, in seconds. */
const MAX_RECORDING = 60;

/** Interval for asking the service about invited friends, in seconds. */
const FRIENDS_INTERVAL = 180;

/** Message for each result of sharing. `unknown` has none. */
const RESULT_TEXTS: Partial<Record<ShareResult, string>> = {
  sent: '分享成功',
  copied: '链接已复制，快发给好友吧！',
  failed: '分享失败',
};

/**
 * Entries in `more` replace earlier ones with the same key, so an `inviter` given there wins over
 * the player's id.
 */
function queryWith(more: ShareOptions['query'] = {}): string {
  const query = new URLSearchParams({ inviter: String(PlayerInfo.userData.id) });
  for (const [key, value] of Object.entries(more)) query.set(key, String(value));
  return query.toString();
}

/** Shares the game with friends, and records the screen on hosts that can do so. */
export class Share implements ShareApi {
  shareCallBack: (() => void) | undefined;
  recording = false;
  recordTime = 0;
  gameRecordVideoPath = '';
  #asksForFriends = false;

  constructor() {
    // Also ends the recording here, because the recorder can report a stop that `stopRecord`
    // didn't ask for.
    host.sharing.recorder?.onStop((path) => {
      this.recording = false;
      this.gameRecordVideoPath = path;
    });
  }

  share(done?: () => void, options: ShareOptions = {}): void {
    const {
      text = randomShareText(),
      picture = SHARE_PICTURE,
      query,
      alreadyShared,
      shareTime = channel.shareTime,
    } = options;
    const sharing = pageShare() ?? host.sharing;
    const since = now();
    // A player who returns sooner has only looked at the list of friends.
    const onReturn = () => answer(now() - since >= shareTime ? 'sent' : 'failed');
    const answer = (result: ShareResult) => {
      if (result === 'unknown') {
        // Nothing is counted yet. With a `shareTime` of 3000, a return after 2999 is answered as
        // failed and one after 3000 as sent.
        this.shareCallBack = onReturn;
        return;
      }
      const message = (result === 'failed' ? sharing.failure : undefined) ?? RESULT_TEXTS[result];
      if (message) tip(message);
      if (result === 'failed') {
        // A later share may have stored its own callback, which has to stay.
        if (this.shareCallBack === onReturn) this.shareCallBack = undefined;
        return;
      }
      // Reached for `sent` and `copied` alike, so a copied link counts as a share. The record is
      // updated before `done`, which can therefore rely on it.
      this.#countShare();
      done?.();
    };
    if (alreadyShared) answer('sent');
    else sharing.share({ title: text, picture, query: queryWith(query) }, answer);
  }

  #countShare(): void {
    const { userData } = PlayerInfo;
    if (!userData.todyShared) {
      Object.assign(userData, { todyShared: true, haveShared: true });
      PlayerInfo.saveUserData('userData');
    }
    this.getRequestShareStart();
    Net.updatePoint('shareTimes');
  }

  getRequestShareStart(): void {
    // The flag is set only after the id check, so a call without an id leaves it to a later call
    // to start the timer. Once set, it prevents a second timer.
    if (this.#asksForFriends || !PlayerInfo.userData.id) return;
    this.#asksForFriends = true;
    every(FRIENDS_INTERVAL, updateInvitedFriends);
  }

  callBack(): void {
    const answer = this.shareCallBack;
    // Cleared before the call, so one return can't answer the same share twice.
    this.shareCallBack = undefined;
    answer?.();
  }

  startRecord(): void {
    const { recorder } = host.sharing;
    if (!recorder || this.recording) return;
    Object.assign(this, { recording: true, recordTime: 0, gameRecordVideoPath: '' });
    recorder.start(MAX_RECORDING);
  }

  stopRecord(): void {
    if (this.recording) host.sharing.recorder?.stop();
    // The state changes at once, but the path arrives only through the stop handler.
    this.recording = false;
  }

  setRecordTime(): void {
    if (this.recording) this.recordTime++;
  }

  shareVideo(done: () => void): void {
    const path = this.gameRecordVideoPath;
    // Without a file, neither `done` nor a message follows.
    if (!path) return;
    host.sharing.shareVideo?.(
      { title: settings.title, text: randomShareText(), query: queryWith(), path, topics: TOPICS },
      (result) => {
        if (result === 'sent') done();
        else tip('分享视频失败');
      },
    );
  }
}

export const startSharing = (): void => publish('Share', new Share());
