import { startGameAudio } from '../core/gameAudio.ts';
import { showAct } from '../core/popupActs.ts';
import { resManager } from '../core/resManager.ts';
import { Component } from '../engine/component.ts';
import { runSafely } from '../engine/failures.ts';
import { Node } from '../engine/node.ts';
import type { Stage } from '../engine/stage.ts';
import { tween } from '../engine/tween.ts';
import { askOnce } from '../host/askOnce.ts';
import { host } from '../host/index.ts';
import { kit, QXNativeAdMgr } from '../host/kit.ts';
import { services } from '../host/services.ts';
import { PlayerInfo } from '../singletons.ts';
import { onTap } from '../ui/tap.ts';
import { askConsent } from './consent.ts';
import type { Download } from './download.ts';
import { startMenu } from './menu.ts';
import type { StartParts } from './startLayout.ts';

/** Percentage up to which the bar moves by itself until the download reports progress. */
const FAKE_PROGRESS = 25;
/** Seconds to wait for the account after the download. Then the game starts with the account of the last session. */
const LOGIN_TIMEOUT = 10;

/** Stores the account. This also works if it arrives late, after the game has begun. */
function storeAccount(openId: unknown): void {
  if (!Number.isSafeInteger(openId) || Number(openId) <= 0) return;
  PlayerInfo.openId = Number(openId);
  PlayerInfo.userData.openId = PlayerInfo.openId;
}

/** Controls the start scene: shows the progress of the download, and then the start button. */
export class Loading extends Component {
  readonly #parts: StartParts;
  readonly #stage: Stage;
  readonly #download: Download;
  #percent = 1;
  /** Starts the game without waiting until the player has closed the kit's start screen. */
  #skipStartBox: (() => void) | undefined;
  /** `blocking` means that the download has finished, and the game only waits for the account. */
  #login: 'pending' | 'blocking' | 'over' = 'pending';
  /** The kit requires the player's consent, and the player hasn't given it yet. */
  #needsConsent = false;

  constructor(parts: StartParts, stage: Stage, download: Download) {
    super();
    this.#parts = parts;
    this.#stage = stage;
    this.#download = download;
  }

  protected override load(): void {
    runSafely(() => {
      kit.init();
      kit.initNineBox(100, () => {});
    });
    runSafely(() => {
      this.#needsConsent = kit.isStartYszc() === true;
    });
    // Don't send anything about the player before they have agreed.
    if (this.#needsConsent) this.#login = 'over';
    else this.#requestAccount();
    startMenu(this.#parts, this.#stage);
    const { startBtn, face } = this.#parts;
    // Move the button instead of scaling it, because its scale is already animated.
    const pressed = (down: boolean) => {
      face.y = down ? -5 : 0;
    };
    onTap(startBtn, () => this.#tapStart(), { pressed });
    this.every(0.1, () => {
      if (this.#download.progress === undefined && !this.#download.createScene)
        this.#showPercent(Math.min(FAKE_PROGRESS, this.#percent + 2));
    });
    this.#showPercent(this.#percent);
  }

  protected override update(): void {
    const { progress, createScene } = this.#download;
    if (createScene) this.#finishDownload();
    else if (progress !== undefined)
      this.#showPercent(Math.max(this.#percent, Math.floor(FAKE_PROGRESS + (100 - FAKE_PROGRESS) * progress)));
  }

  #showPercent(percent: number): void {
    this.#percent = percent;
    const { fill, percent: text } = this.#parts;
    text.text = `${percent}%`;
    // A narrower bar would distort its round ends.
    fill.width = Math.max(fill.height, 3.94 * percent);
  }

  #finishDownload(): void {
    if (this.#login === 'over') this.#showStartButton();
    if (this.#login !== 'pending') return;
    this.#login = 'blocking';
    this.#showPercent(100);
    this.#parts.percent.text = '账号登录中';
    this.after(LOGIN_TIMEOUT, () => this.#finishLogin());
  }

  #requestAccount(): void {
    askOnce<number>(
      (answer) => services.login(answer),
      (openId) => {
        storeAccount(openId);
        this.#finishLogin();
      },
    );
  }

  /** Ends the wait for the account. If the download was faster, the game starts immediately. */
  #finishLogin(): void {
    const wasBlocking = this.#login === 'blocking';
    this.#login = 'over';
    if (!wasBlocking) return;
    startGameAudio();
    this.#enterGame();
  }

  #showStartButton(): void {
    const { progress, startBtn, face } = this.#parts;
    if (startBtn.active) return;
    progress.active = false;
    startBtn.active = true;
    showAct(startBtn);
    tween(face).to(0.7, { scale: 1.03 }, 'sineInOut').to(0.7, { scale: 1 }, 'sineInOut').repeat().start();
    runSafely(() => this.#showBanner());
    performance.mark('start button');
    // Not earlier, because rendering the sounds would slow down the download.
    startGameAudio();
    if (this.#needsConsent) this.#askConsent();
  }

  #askConsent(onAgreed = () => {}): void {
    const agreed = () => {
      this.#needsConsent = false;
      this.#requestAccount();
      onAgreed();
    };
    this.node.add(askConsent(agreed)).open();
  }

  #showBanner(): void {
    const { NATIVE_PLACE_TYPE, NATIVE_BANNER_STYLE } = QXNativeAdMgr;
    const holder = this.node.add(new Node('adnode'));
    holder.y = -this.#stage.root.height / 2;
    kit.showNativeBanner(NATIVE_PLACE_TYPE.START, NATIVE_BANNER_STYLE.TWO, holder, undefined, undefined, this.node);
  }

  #tapStart(): void {
    if (this.#needsConsent) {
      this.#askConsent(() => this.#tapStart());
      return;
    }
    // If the player taps a second time, the kit shows no screen over the button: start the game.
    if (this.#skipStartBox) this.#skipStartBox();
    else {
      this.#skipStartBox = askOnce<boolean>(
        (closed) => kit.showStartBox(closed),
        () => {
          runSafely(() => kit.applyPermissions());
          this.#enterGame();
        },
      );
    }
  }

  #enterGame(): void {
    runSafely(() => host.storage.keep?.());
    this.#stage.play(this.#download.createScene!(this.#stage));
    resManager.bundles.start?.unload?.();
  }
}
