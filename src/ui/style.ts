import type { TextStyle } from '../engine/textStyle.ts';

/** The game's colours and letters. */

export const INK = '#231F45';

export const COLOUR = {
  white: '#FFFFFF',
  gold: '#FFE682',
  diamond: '#BDF3FF',
  running: '#8CFF6B',
  paper: '#5A3A22',
  chosenTab: '#65331F',
} as const;

/** A colour as texts name it. */
export const hex = (colour: number): string => `#${colour.toString(16).padStart(6, '0')}`;

/** On colour: white with an ink outline and a hard shadow. */
export const onColour = (size: number, colour: string = COLOUR.white): TextStyle => ({ size, colour, stroke: INK });

/** On paper: brown, plain. */
export const onPaper = (size: number, colour: string = COLOUR.paper): TextStyle => ({ size, colour });

export const TEXT = {
  title: onColour(48),
  button: onColour(33),
  rowTitle: onPaper(32),
  counter: onColour(30),
  caption: onColour(21),
  tip: onColour(28),
} as const;
