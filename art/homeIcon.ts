import { cannon } from './cannon.ts';
import { Drawing } from './drawing.ts';
import { SKY } from './palette.ts';
import { rays, sky } from './scene.ts';

const SIZE = 512;
/** Phones cut the icon to their own shape: nothing of the cannon, 128 x 128, comes near the corners. */
const SCALE = 2.9;

/** The game on a phone's home screen. */
export const homeIcon = (): Drawing =>
  new Drawing(SIZE, SIZE).add(
    sky(SIZE, SIZE, SKY.morning).group(),
    rays(SIZE, SIZE).group(),
    cannon(112)!.group(`translate(${SIZE / 2} ${SIZE / 2}) scale(${SCALE}) translate(-64 -68)`),
  );
