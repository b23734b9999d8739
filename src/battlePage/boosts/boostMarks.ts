import type { RunApi } from '../../contracts/battlePage.ts';
import { eachTick } from '../../engine/component.ts';
import { DESIGN } from '../../engine/stage.ts';
import { Global, PlayerInfo, runs } from '../../singletons.ts';
import { Capsule, TINT } from '../../ui/capsule.ts';
import { Countdown } from '../../ui/countdown.ts';
import type { RoundButton } from '../../ui/roundButton.ts';
import { watchRecords } from '../../ui/watchRecords.ts';
import { showRun } from '../auto/runLight.ts';
import type { BattlePage } from '../battlePage.ts';
import { CREAZY_GOALS } from './creazyRules.ts';

/** Position of a mark at the upper edge of a button, on the side of the field. */
const EDGE = { x: 28, y: 30 };

/** Shows the remaining time of a boost below its button. */
function showTime(button: RoundButton, run: RunApi): void {
  const { badge } = button;
  const time = badge.add(new Countdown(() => run.left));
  eachTick(button, () => {
    badge.active = run.on;
    // Times with hours are wider than the button: move them away from the edge of the screen.
    const space = DESIGN.width / 2 - Math.abs(button.x);
    time.x = -Math.sign(button.x) * Math.max(0, time.width / 2 - space + 3);
  });
}

/** Shows on the buttons of the page how long boosts last and how far the player is from the crazy state. */
export function markBoosts({ doubleDamageBtn, doubleSpeedBtn, fastAddBtn, creazyBtn }: BattlePage): void {
  showTime(doubleDamageBtn, runs.doubleDamage);
  showTime(doubleSpeedBtn, runs.doubleSpeed);
  showRun(fastAddBtn, runs.addTimeReduce);

  const factor = doubleSpeedBtn.add(new Capsule('', { width: 58, height: 34, tint: TINT.red }));
  factor.place(-EDGE.x, EDGE.y);
  let level = 0;
  eachTick(doubleSpeedBtn, () => {
    const { on } = runs.doubleSpeed;
    factor.active = on;
    if (!on || runs.doubleSpeed.level === level) return;
    level = runs.doubleSpeed.level;
    factor.text = `${level + 1}倍`;
  });

  creazyBtn.active = !Global.payGame;
  const videos = creazyBtn.add(new Capsule('', { width: 44, height: 34 }));
  videos.place(EDGE.x, EDGE.y);
  const [half, full] = CREAZY_GOALS;
  watchRecords(
    creazyBtn,
    () => PlayerInfo.userData.todyAdTimes,
    (count) => {
      videos.active = count > 0;
      videos.text = count;
      videos.tint = count >= full ? TINT.red : count >= half ? TINT.green : TINT.violet;
    },
  );
}
