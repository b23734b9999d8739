import type { Overlay, VideoOutcome } from '../overlay.ts';
import { animation } from './placeholderVideo.ts';
import { style } from './style.ts';

/** Length of the animation that replaces a rewarded video. */
const SECONDS = 5;
/** Circumference of the ring around the countdown, in SVG units. */
const RING = 88;

function addStyle(): void {
  if (document.getElementById('over-style')) return;
  const sheet = document.createElement('style');
  sheet.id = 'over-style';
  sheet.textContent = style;
  document.head.append(sheet);
}

/** Stops touch events, so that they don't reach the game behind the element. */
function stopTouchEvents(element: HTMLElement): void {
  for (const type of [
    'pointerdown',
    'pointermove',
    'pointerup',
    'pointercancel',
    'touchstart',
    'touchmove',
    'touchend',
  ]) {
    element.addEventListener(type, (event) => event.stopPropagation());
  }
}

/** Shows a short animation in place of a rewarded video. */
function playVideo(done: (outcome: VideoOutcome) => void): void {
  addStyle();
  const video = document.createElement('div');
  video.className = 'over video';
  video.innerHTML = `${animation}
    <header>
      <span class="left"><svg viewBox="0 0 34 34"><circle cx="17" cy="17" r="14"/><circle class="run" cx="17" cy="17" r="14"/>
        <text x="17" y="23.5"></text></svg><b>秒后领取奖励</b></span>
      <button type="button"><span>关闭</span></button>
    </header>
    <footer><b>宝箱就要打开啦！</b></footer>`;
  const ring = video.querySelector<SVGElement>('.run')!;
  const digit = video.querySelector('text')!;
  let left = SECONDS;
  let ended = false;

  function show(): void {
    digit.textContent = `${left}`;
    ring.style.strokeDashoffset = `${RING * (1 - (left - 1) / SECONDS)}`;
    video.classList.toggle('last', left === 1);
  }

  function end(outcome: VideoOutcome): void {
    if (ended) return;
    ended = true;
    clearInterval(countdown);
    video.classList.add('ended');
    setTimeout(() => video.remove(), 250);
    done(outcome);
  }

  const countdown = setInterval(() => {
    // The countdown waits while the page is hidden.
    if (document.hidden) return;
    if (--left > 0) show();
    else end('success');
  }, 1000);

  stopTouchEvents(video);
  video.querySelector('button')!.addEventListener('click', () => end('cancel'));
  document.body.append(video);
  show();
}

function addToast(text: string): HTMLElement {
  addStyle();
  const toast = document.createElement('div');
  toast.className = 'toast';
  toast.textContent = text;
  document.body.append(toast);
  return toast;
}

/** Global variables that the page around the game may provide. */
interface Surroundings {
  youziManager?: { showRewardPlay(earned: () => void): void };
}

export const pageOverlay: Overlay = {
  playVideo,
  get secondVideo() {
    const { youziManager } = globalThis as Surroundings;
    return youziManager && ((earned: () => void) => youziManager.showRewardPlay(earned));
  },
  toast(text) {
    const toast = addToast(text);
    // Long messages stay longer.
    toast.style.animationDuration = `${Math.max(2, text.length / 8)}s`;
    toast.addEventListener('animationend', () => toast.remove());
  },
  showNotice(text) {
    const notice = addToast(text);
    notice.style.animation = 'appear 0.2s';
    return () => notice.remove();
  },
};
