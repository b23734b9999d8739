/*
 * Lets the player record the game and earn gold by sharing the result. The button keeps no
 * recording state of its own: on each tick it reads `Share` and adjusts its colour, time and hint.
 * When a new file path appears there, it opens `videoGetMoney`, which pays once the video has been
 * shared. Closing that popup clears the path, and with it the reason for the button to hold back
 * its hint.
 */
import type { WindowKind } from '../contracts/windows.ts';
import { changeTime } from '../core/durations.ts';
import { getStoreMoneyBaseNum } from '../core/economy.ts';
import { shownBestStage } from '../core/features.ts';
import { type Gain, grant } from '../core/gains.ts';
import { NumMath } from '../core/numMath.ts';
import { tip } from '../core/tip.ts';
import { eachTick } from '../engine/component.ts';
import { Digits } from '../engine/digits.ts';
import { Label } from '../engine/label.ts';
import { Node } from '../engine/node.ts';
import { Sprite } from '../engine/sprite.ts';
import { custom } from '../engine/tree.ts';
import { GameAudio, game, Main, Share } from '../singletons.ts';
import { Button, MAIN } from '../ui/button.ts';
import { onPanel } from '../ui/popup.ts';
import { Price } from '../ui/price.ts';
import { RewardPopup } from '../ui/rewardPopup.ts';
import { RoundButton } from '../ui/roundButton.ts';
import { COLOUR, onColour, onPaper } from '../ui/style.ts';

/** Stage from which the player can record. */
const FIRST_STAGE = 3;
/** Time before each hint and its duration, in ticks. */
const HINT = { pause: 1200, duration: 180 };

const reward = () => ({ kind: 'gold', num: NumMath.multi(getStoreMoneyBaseNum(), 50) }) as const satisfies Gain;

const twoDigits = (part: number): string => String(part).padStart(2, '0');

/** Creates the button that records the game to share it with friends. Only for hosts that can record. */
export function recordButton(): Node {
  const container = new Node('recording');
  const button = container.add(new RoundButton('icon/video', { colour: 'green', caption: '录屏' }));
  const time = button.badge.add(new Digits('', onColour(24)));
  const hint = container.add(new Sprite('ui/capsule'));
  const hintText = hint.add(new Label('', onPaper(24)));
  hint.height = 48;
  let ticks = 0;
  /** Length of the recording that the button shows, in seconds. -1 while there is none. */
  let shownTime = -1;
  let offeredFile = '';
  button.tapped = () => (Share.recording ? Share.stopRecord() : Share.startRecord());
  eachTick(container, () => {
    const { recording, recordTime, gameRecordVideoPath: file } = Share;
    button.active = shownBestStage() >= FIRST_STAGE;
    // Counts from 0 to 1379 and wraps. The text is set at 1200, and the hint shows from 1201 to
    // 1379. Recording, a waiting file or an inactive button puts the count back to 0, so the full
    // pause starts again.
    ticks = recording || file || !button.active ? 0 : (ticks + 1) % (HINT.pause + HINT.duration);
    hint.active = ticks > HINT.pause;
    if (ticks === HINT.pause) {
      hintText.text = `录屏领金币${NumMath.numToString(reward().num)}`;
      hint.width = hintText.width + 50;
      // Keeps the right edge at -60 for any text: a width of 200 gives x = -160.
      hint.x = -60 - hint.width / 2;
    }
    const currentTime = recording ? recordTime : -1;
    // Redraws only when the shown second changes. The end of a recording gives -1, which clears
    // the text and turns the button green again.
    if (currentTime !== shownTime) {
      shownTime = currentTime;
      const { m, s } = changeTime(currentTime);
      time.text = recording ? `${twoDigits(m)}:${twoDigits(s)}` : '';
      button.colour = recording ? 'red' : 'green';
    }
    if (file === offeredFile) return;
    // Remembering the path opens the popup once per file instead of on every tick. An empty path
    // is remembered too, so the same path can be offered again later.
    offeredFile = file;
    if (file) Main.open('videoGetMoney');
  });
  return container;
}

/** Popup that rewards the player with gold for sharing the recording. */
export const videoGetMoney: WindowKind = {
  bundles: ['shared'],
  battlePageOnly: true,
  single: true,
  make() {
    // Computed once per window, so the gold shown is the gold granted.
    const gain = reward();
    const popup = new RewardPopup({ title: '分享录屏', height: 190, prize: 'prize/gold', cross: true });
    const price = new Price('icon/gold', NumMath.numToString(gain.num), { style: onColour(80, COLOUR.gold) });
    const { node, parts } = onPanel(
      'videoGetMoney',
      popup,
      custom('', price, { y: -10 }),
      custom('shareVideo', new Button('分享', { ...MAIN, icon: 'icon/share' }), { y: popup.buttonY }),
    );
    node.onClosed(() => {
      Share.gameRecordVideoPath = '';
    });
    let isPaid = false;
    parts.shareVideo.tapped = () =>
      Share.shareVideo(() => {
        // A second successful share from the same window must not pay again.
        if (isPaid) return;
        isPaid = true;
        tip('分享视频成功');
        GameAudio?.playEff('giftOut');
        grant([gain]);
        game.getGiftAct([gain], { from: price.toWorld() });
        node.close();
      });
    return node;
  },
};
