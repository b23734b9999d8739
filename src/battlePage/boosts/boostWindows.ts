import type { WindowKind } from '../../contracts/windows.ts';
import type { Cost } from '../../core/costs.ts';
import { addQuestNum } from '../../core/quests.ts';
import { eachTick } from '../../engine/component.ts';
import { tween } from '../../engine/tween.ts';
import { Global, game, Main, runs } from '../../singletons.ts';
import type { GameWindow } from '../../ui/gameWindow.ts';
import type { SegmentedControl } from '../../ui/segmentedControl.ts';
import type { VideoOptions } from '../../ui/video.ts';
import { startVipSpeed } from '../runs/runs.ts';
import { boostLayout } from './boostLayout.ts';
import { BOOST_RULES, type Boost, leftText } from './boostRules.ts';

const PRICE: Cost = { kind: 'diamond', num: 25 };
const VIDEO: VideoOptions = { unfinished: '看完视频才能开启', diamonds: true };

/** Connects the switch for double or triple speed. */
export function connectSpeedSwitch(control: SegmentedControl): void {
  control.mark(runs.doubleSpeed.level - 1);
  control.onChoose = (index) => {
    runs.doubleSpeed.level = index + 1;
  };
}

/** Creates the window of a boost, which shows the remaining time and offers more. */
function boostWindow(boost: Boost): GameWindow {
  const { node, parts } = boostLayout(boost);
  const { place, seconds, notes, quest } = BOOST_RULES[boost];
  const { watch, pay, speedSwitch, creazyNote } = parts;
  const run = runs[boost];

  function start(): void {
    // Read the crazy state only now: the video that was just watched may have changed it.
    run.add(seconds[game.getCreazyType()]);
    if (quest) addQuestNum(quest);
  }

  function showState(state: 0 | 1 | 2): void {
    const gain = seconds[state];
    const free = gain === Number.POSITIVE_INFINITY;
    parts.gain.text = free ? '疯狂状态下免费，不限时间' : `每次增加${gain / 60}分钟`;
    parts.creazyText.text = notes[state];
    if (free) {
      watch.showPrice('free', '免费开启');
      watch.tapped = start;
    } else watch.sellForVideo(start, { ...VIDEO, place, text: '观看视频' });
    creazyNote.active = notes[state] !== '';
    creazyNote.scale = 0;
    tween(creazyNote).wait(0.3).to(0.3, { scale: 1.2 }).to(0.1, { scale: 1 }).start();
  }

  pay.sell(PRICE, start);
  pay.active = Global.payGame;
  let state: number | undefined;
  let left: number | undefined;
  function show(): void {
    const present = game.getCreazyType();
    if (present !== state) showState(present);
    state = present;
    const now = Math.ceil(run.left);
    if (now === left) return;
    left = now;
    parts.time.text = leftText(now);
    parts.bar.share = run.share;
    const endless = now === Number.POSITIVE_INFINITY;
    if (endless) connectSpeedSwitch(speedSwitch);
    speedSwitch.active = endless;
    watch.active = !endless && !Global.payGame;
  }
  show();
  eachTick(node, show);
  return node;
}

export const doubleDamageNode: WindowKind = {
  bundles: ['shared'],
  button: 'doubleDamageBtn',
  make: () => boostWindow('doubleDamage'),
};

export const addTimeReduceNode: WindowKind = {
  bundles: ['shared'],
  button: 'fastAddBtn',
  make: () => boostWindow('addTimeReduce'),
};

/** In the pay edition, the button switches the boost on and off instead of opening a window. */
export const doubleSpeedNode: WindowKind = {
  bundles: ['shared'],
  button: 'doubleSpeedBtn',
  make() {
    if (!Global.payGame) return boostWindow('doubleSpeed');
    if (runs.doubleSpeed.on) runs.doubleSpeed.stop();
    else if (!startVipSpeed()) Main.open('vipTip', 'doubleSpeed');
    return undefined;
  },
};
