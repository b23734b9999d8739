import type { ShareApi, ShareOptions } from '../contracts/services.ts';
import { random } from '../core/chance.ts';
import { now } from '../core/now.ts';
import { tip } from '../core/tip.ts';
import { host } from '../host/index.ts';
import type { ShareResult } from '../host/sharing.ts';
import { settings } from '../settings.ts';
import { PlayerInfo, publish } from '../singletons.ts';
import { SHARE_TEXTS } from './shareTexts.ts';

const TOPICS = [settings.title, '放置合成小游戏'];

/** Whoever is back sooner has only looked at the list of friends. */
const LEAST_AWAY = 2500;

/** The longest recording, in seconds. */
const RECORDING = 60;

const anyText = (): string => SHARE_TEXTS[Math.floor(SHARE_TEXTS.length * random())];

const TOLD: Partial<Record<ShareResult, string>> = {
  sent: '分享成功',
  copied: '链接已复制，快发给好友吧！',
  failed: '分享失败',
};

function queryWith(more: ShareOptions['query'] = {}): string {
  const query = new URLSearchParams({ inviter: String(PlayerInfo.userData.id) });
  for (const [key, value] of Object.entries(more)) query.set(key, String(value));
  return query.toString();
}

/** Tells friends of the game, and records the play where the host can. */
export class Share implements ShareApi {
  shareCallBack: (() => void) | undefined;
  recording = false;
  recordTime = 0;
  gameRecordVideoPath = '';

  constructor() {
    host.sharing.recorder?.onStop((path) => {
      this.recording = false;
      this.gameRecordVideoPath = path;
    });
  }

  share(done?: () => void, { text = anyText(), picture = '', query }: ShareOptions = {}): void {
    const since = now();
    const answer = (result: ShareResult) => {
      if (result === 'untold') {
        this.shareCallBack = () => answer(now() - since >= LEAST_AWAY ? 'sent' : 'failed');
        return;
      }
      tip(TOLD[result]!);
      if (result === 'failed') return;
      const { userData } = PlayerInfo;
      if (!userData.todyShared) {
        userData.todyShared = true;
        PlayerInfo.saveUserData('userData');
      }
      done?.();
    };
    host.sharing.share({ title: text, picture, query: queryWith(query) }, answer);
  }

  callBack(): void {
    const answer = this.shareCallBack;
    this.shareCallBack = undefined;
    answer?.();
  }

  startRecord(): void {
    const { recorder } = host.sharing;
    if (!recorder || this.recording) return;
    Object.assign(this, { recording: true, recordTime: 0, gameRecordVideoPath: '' });
    recorder.start(RECORDING);
  }

  stopRecord(): void {
    if (this.recording) host.sharing.recorder?.stop();
    this.recording = false;
  }

  setRecordTime(): void {
    if (this.recording) this.recordTime++;
  }

  shareVideo(done: () => void): void {
    const path = this.gameRecordVideoPath;
    if (!path) return;
    host.sharing.shareVideo?.(
      { title: settings.title, text: anyText(), query: queryWith(), path, topics: TOPICS },
      (result) => {
        if (result === 'sent') done();
        else tip('分享视频失败');
      },
    );
  }
}

export const startSharing = (): void => publish('Share', new Share());
