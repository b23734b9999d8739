import { cannon } from './cannon.ts';
import { Drawing } from './drawing.ts';
import { SKY } from './palette.ts';
import { rays, sky } from './scene.ts';

const SIZE = 512;
/** Phones crop the icon to different shapes, so the cannon keeps away from the corners. */
const SCALE = 2.9;

/** The icon of the game for the home screen of a phone. */
export const homeIcon = (): Drawing =>
  new Drawing(SIZE, SIZE).add(
    sky(SIZE, SIZE, SKY.morning).group(),
    rays(SIZE, SIZE).group(),
    cannon(112)!.group(`translate(${SIZE / 2} ${SIZE / 2}) scale(${SCALE}) translate(-64 -68)`),
  );
