import type { RunApi } from '../../contracts/battlePage.ts';
import { eachTick } from '../../engine/component.ts';
import { Node } from '../../engine/node.ts';
import { Sprite } from '../../engine/sprite.ts';
import { Countdown, type TIME_FORMAT } from '../../ui/countdown.ts';
import type { RoundButton } from '../../ui/roundButton.ts';

const GREEN = 0x8cff6b;
/** Rotation speed of the light, in degrees per tick. */
const TURN = 3;
const SPARK_SIZE = 44;

/** Creates a ring of light with two sparks on opposite sides. */
function turningLight(size: number): Node {
  const light = new Node('run');
  for (const side of [0, -1, 1]) {
    const part = light.add(new Sprite(side ? 'fx/flash' : 'fx/ring'));
    part.scale = (side ? SPARK_SIZE : 1.2 * size) / (part.width || 1);
    part.x = (side * size) / 2;
    part.tint = GREEN;
  }
  return light;
}

/** Shows on a button that its mode is running: a light turns around it, and the remaining time replaces its caption. */
export function showRun(button: RoundButton, run: RunApi, format?: keyof typeof TIME_FORMAT): void {
  const { caption } = button;
  const light = button.add(turningLight(button.width), 0);
  const time = button.add(new Countdown(() => run.left, format));
  time.y = -0.43 * button.height;
  let shown: boolean | undefined;
  eachTick(button, () => {
    const { on } = run;
    if (on) light.angle -= TURN;
    if (on === shown) return;
    shown = on;
    light.active = on;
    time.active = on;
    // The infinity sign is small, so it is enlarged.
    time.scale = run.left < Number.POSITIVE_INFINITY ? 1 : 1.7;
    button.caption = on ? '' : caption;
  });
}
