import type { TextStyle } from '../engine/textStyle.ts';

/** Colour of outlines and shadows. */
export const INK = '#231F45';

/** Text colours. Names with `OnDark` are for dark backgrounds. */
export const COLOUR = {
  white: '#FFFFFF',
  gold: '#FFE682',
  diamond: '#BDF3FF',
  chosenTab: '#65331F',

  /** Normal text on paper. */
  paper: '#5A3A22',
  /** Less important text on paper. */
  secondary: '#9A7650',
  /** Good values on paper. */
  positive: '#2F8A2B',
  /** The most important values on paper. */
  emphasis: '#C4610A',
  /** Amounts of which the player has too little. */
  insufficient: '#D8281E',

  /** Good values and countdowns. */
  positiveOnDark: '#8CFF6B',
  /** Something that isn't available yet. */
  unavailableOnDark: '#9AA4D8',
  /** Less important text. */
  secondaryOnDark: '#B8C4F4',
} as const;

/** Converts a colour into the form that text styles need. */
export const hex = (colour: number): string => `#${colour.toString(16).padStart(6, '0')}`;

/** Text on coloured backgrounds: white, with a dark outline and a hard shadow. */
export const onColour = (size: number, colour: string = COLOUR.white): TextStyle => ({ size, colour, stroke: INK });

/** Text on paper panels: brown, without an outline. */
export const onPaper = (size: number, colour: string = COLOUR.paper): TextStyle => ({ size, colour });

/** Long text on dark backgrounds. A full outline would make it hard to read. */
export const onDark = (size: number): TextStyle => ({
  ...onColour(size, '#D5DCFF'),
  strokeWidth: 0.12,
  shadow: 0,
  lineHeight: 1.4,
});

export const TEXT = {
  title: onColour(48),
  button: onColour(33),
  rowTitle: onPaper(32),
  counter: onColour(30),
  caption: onColour(21),
  tip: onColour(28),
} as const;
