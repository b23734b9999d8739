import type { TextStyle } from '../engine/textStyle.ts';

/** Colours and text styles of the game. */

export const INK = '#231F45';

export const COLOUR = {
  white: '#FFFFFF',
  gold: '#FFE682',
  diamond: '#BDF3FF',
  running: '#8CFF6B',
  paper: '#5A3A22',
  chosenTab: '#65331F',
} as const;

/** Converts a colour into the form that text styles need. */
export const hex = (colour: number): string => `#${colour.toString(16).padStart(6, '0')}`;

/** Text on coloured backgrounds: white, with a dark outline and a hard shadow. */
export const onColour = (size: number, colour: string = COLOUR.white): TextStyle => ({ size, colour, stroke: INK });

/** Text on paper panels: brown, without an outline. */
export const onPaper = (size: number, colour: string = COLOUR.paper): TextStyle => ({ size, colour });

export const TEXT = {
  title: onColour(48),
  button: onColour(33),
  rowTitle: onPaper(32),
  counter: onColour(30),
  caption: onColour(21),
  tip: onColour(28),
} as const;
