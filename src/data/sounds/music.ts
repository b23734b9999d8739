import type { Voice } from '../../engine/audio/synth.ts';
import type { Instrument, Tune } from '../../engine/audio/tune.ts';

const marimba: Voice[] = [
  { wave: 'sine', decay: 0.5 },
  { wave: 'sine', pitch: 3.93, decay: 0.09, level: 0.3 },
  { wave: 'sine', pitch: 9.5, decay: 0.02, level: 0.12 },
];
const bells: Voice[] = [
  { wave: 'sine', decay: 0.9 },
  { wave: 'sine', pitch: 2.76, decay: 0.3, level: 0.25 },
];
const whistle: Voice[] = [
  { wave: 'sine', attack: 0.035, hold: 'note', decay: 0.12, vibrato: [5.5, 0.2] },
  { wave: 'triangle', attack: 0.05, hold: 'note', decay: 0.08, level: 0.2, vibrato: [5.5, 0.2] },
];
const ukulele: Voice[] = [{ wave: 'string', decay: 0.6, filter: ['low', 5000] }];
const softBass: Voice[] = [
  { wave: 'sine', attack: 0.005, decay: 0.5 },
  { wave: 'sine', pitch: 2, attack: 0.005, decay: 0.3, level: 0.5 },
  { wave: 'sine', pitch: 3, decay: 0.12, level: 0.25 },
];
const buzzBass: Voice[] = [
  { wave: 'saw', decay: 0.24, filter: ['low', [1800, 300]] },
  { wave: 'sine', decay: 0.3, level: 0.8 },
];
const chip: Voice[] = [{ wave: 'square', decay: 0.16, filter: ['low', [5000, 1200]] }];
const brightLead: Voice[] = [
  {
    wave: 'saw',
    attack: 0.008,
    hold: 'note',
    decay: 0.1,
    level: 0.5,
    filter: ['low', [5000, 2000]],
    vibrato: [6, 0.12],
  },
  { wave: 'square', attack: 0.008, hold: 'note', decay: 0.1, level: 0.3, filter: ['low', 3000], vibrato: [6, 0.12] },
];
const horns: Voice[] = [
  { wave: 'saw', attack: 0.03, hold: 'note', decay: 0.12, filter: ['low', [2600, 1100]] },
  { wave: 'saw', pitch: 1.005, attack: 0.03, hold: 'note', decay: 0.12, filter: ['low', [2600, 1100]] },
];
const shortStrings: Voice[] = [
  { wave: 'saw', attack: 0.01, decay: 0.15, filter: ['low', [3000, 900]] },
  { wave: 'saw', pitch: 1.007, attack: 0.01, decay: 0.15, filter: ['low', [3000, 900]] },
];

const kick: Voice[] = [
  { wave: 'sine', pitch: [280, 58], decay: 0.17 },
  { wave: 'noise', decay: 0.015, level: 0.2, filter: ['low', 2500] },
];
const clap: Voice[] = [
  { wave: 'noise', decay: 0.02, level: 0.6, filter: ['band', 1700] },
  { wave: 'noise', at: 0.014, decay: 0.13, filter: ['band', 1500] },
];
const shaker: Voice[] = [{ wave: 'noise', attack: 0.012, decay: 0.05, filter: ['high', 6000] }];
const woodblock: Voice[] = [{ wave: 'sine', pitch: 1050, decay: 0.06, fm: [1.5, 0.8] }];
const bigDrum: Voice[] = [
  { wave: 'sine', pitch: [230, 75], decay: 0.32 },
  { wave: 'noise', decay: 0.06, level: 0.35, filter: ['low', 1400] },
];

const drums: Record<string, Instrument> = {
  kick: { voices: kick, level: 0.42 },
  clap: { voices: clap, level: 0.9, pan: 0.2 },
  shaker: { voices: shaker, level: 0.32, pan: 0.5 },
  block: { voices: woodblock, level: 0.25, pan: -0.6 },
  drum: { voices: bigDrum, level: 0.5, pan: -0.1 },
};

/** C major. A sunny stroll: a marimba asks, and answers itself; a whistle dreams for eight bars; all come back. */
export const mainTheme: Tune = {
  tempo: 118,
  swing: 0.08,
  loudness: -22,
  instruments: {
    ...drums,
    marimba: { voices: marimba, level: 0.6, pan: -0.2, echo: 0.75 },
    bells: { voices: bells, level: 0.2, pan: 0.5, echo: 1 },
    whistle: { voices: whistle, level: 0.32, echo: 1 },
    ukulele: { voices: ukulele, level: 0.22, pan: 0.5, lowest: 'g4' },
    ripple: { voices: marimba, level: 0.2, pan: -0.6, lowest: 'c4' },
    bass: { voices: softBass, level: 0.4, lowest: 'e2' },
  },
  sections: [
    {
      chords: 'C | Em | F | G | C | Am | Dm G | C',
      parts: {
        marimba: `e5 - g5 c6 - g5 a5 .  | b5 - a5 g5 - . e5 .  | f5 - a5 c6 - a5 b5 .    | d6 - b5 g5 - . . . |
                  e5 - g5 c6 - g5 c6 .  | e6 - d6 c6 - a5 . .  | f5 a5 d6 c6 b5 - a5 .   | c6 - g5 e5 c5 - . .`,
        ukulele: 'x - x x . x x x',
        bass: '1 - . . 5 - . 5',
        shaker: 'o o O o',
        kick: 'O . . .',
        block: '. . . . . . . . | . . . . . o O .',
      },
    },
    {
      chords: 'C | Em | F | G | C | Am | F G | C',
      parts: {
        marimba: `e5 f5 g5 c6 - g5 a5 . | b5 c6 b5 g5 - . e5 . | f5 g5 a5 c6 - a5 b5 .   | d6 - b5 d6 g6 - . . |
                  e6 - d6 c6 - g5 c6 .  | e6 - d6 c6 - a5 b5 . | c6 a5 f5 a5 b5 d6 b5 .  | c6 - g5 e5 c6 - b5 .`,
        bells: `. | . . . . . b6 g6 . | . | . . . . . . d7 b6 |
                e6 . . . g6 . . .     | e6 . . . c6 . . .    | f6 . . . g6 . . .       | e6 - - - . . . .`,
        ukulele: 'x - x x . x x x',
        bass: '1 - . 5 1 - 5 .',
        shaker: 'o o O o o o O o',
        kick: 'O . . . O . . .',
        clap: '. o . o',
      },
    },
    {
      chords: 'Am | Em | F | C | Dm | Am | F | G',
      parts: {
        whistle: `a5 - - b5 c6 - b5 a5  | g5 - - - - - e5 g5   | a5 - - g5 f5 - a5 c6    | g5 - - - - - . .   |
                  f5 - - a5 d6 - c6 d6  | e6 - - c6 a5 - . .   | a5 - c6 - f6 - e6 c6    | d6 - - - b5 - g5 .`,
        bells: `. | . . . b5 . e6 g6 . | . | . . . c6 . e6 g6 . | . | . . . . . e6 a6 . | . | . . . . d6 . g6 .`,
        ripple: '1 5 8 5 3 5 8 5',
        ukulele: 'x - - - . . x -',
        bass: '1 - - - 5 - - .',
        shaker: '. o . o',
        block: '. . . . . . o . | . . . . o . O .',
      },
    },
    {
      chords: 'C | Em | F | G | C | Am | Dm G | C',
      parts: {
        marimba: `e5 - g5 c6 - . . .    | b5 - a5 g5 - . . .   | f5 - a5 c6 - . . .      | d6 - b5 g5 - . . . |
                  e5 - g5 c6 - g5 c6 .  | e6 - d6 c6 - e6 a6 . | f6 - d6 a5 b5 - d6 .    | c6 - . g5 c6 - . .`,
        bells: `. . . . . g6 e6 .       | . . . . . g6 e6 .    | . . . . . a6 f6 .       | . . . . . b5 d6 g6 |
                e6 . . . . . . .        | c6 . . . . . . .     | a6 . . . g6 . . .       | e6 - - - . c6 g6 .`,
        ukulele: 'x - x x . x x x',
        bass: '1 - . 5 1 - 5 . | 1 - . 5 1 - 5 . | 1 - . 5 1 - 5 . | 1 - 3 - 5 - 3 -',
        shaker: 'o o O o o o O o',
        kick: 'O . . . O . . .',
        clap: '. o . o | . o . o | . o . o | . o . . . o o o',
      },
    },
  ],
};

/** G major. Ten seconds of fireworks: it begins at full speed, for rainbow time is short. */
export const rainbowTheme: Tune = {
  tempo: 152,
  loudness: -23,
  instruments: {
    ...drums,
    lead: { voices: brightLead, level: 0.36, echo: 0.75 },
    bells: { voices: bells, level: 0.28, pan: 0.3, echo: 0.5 },
    sparkle: { voices: chip, level: 0.14, pan: -0.6, lowest: 'd5', echo: 0.75 },
    ukulele: { voices: ukulele, level: 0.22, pan: 0.6, lowest: 'f#4' },
    bass: { voices: buzzBass, level: 0.4, lowest: 'e2' },
  },
  sections: [
    {
      chords: 'C | D | Bm | Em | C | D | G | G',
      parts: {
        lead: `e5 - d5 e5 - g5 - a5    | f#5 - e5 f#5 - a5 - b5 | d6 - b5 f#5 - b5 d6 . | g5 - b5 e6 - d6 b5 . |
               e5 - g5 c6 - b5 c6 .    | d6 - a5 f#5 - a5 d6 .  | b5 - d6 g6 - f#6 d6 . | g6 . d6 . g5 - . .`,
        bells: `c6 . . . e6 . . .      | d6 . . . f#6 . . .     | d6 . . . b5 . . .     | e6 . . . g6 . . . |
                c6 . . . e6 . . .      | d6 . . . f#6 . . .     | g6 . . . b6 . . .     | d7 . b6 . g6 . . .`,
        sparkle: '1 3 5 8 5 3 5 8 1 3 5 8 5 3 5 8',
        ukulele: '. x . x . x . x',
        bass: '1 8 1 8 1 8 1 8',
        kick: 'O O O O',
        clap: '. O . O | . O . O | . O . O | . O . . . O o O',
        shaker: 'o O o O o O o O',
      },
    },
    {
      chords: 'Em | C | G | D | Em | C | Am D | G',
      parts: {
        lead: `e6 - - d6 b5 - g5 b5    | c6 - - b5 g5 - e5 g5   | b5 - - d6 g6 - d6 b5  | a5 - - - f#5 a5 d6 . |
               e6 - e6 d6 b5 - d6 e6   | g6 - e6 c6 - g5 c6 .   | a5 c6 e6 c6 d6 f#6 a6 f#6 | g6 - d6 b5 g5 . d5 .`,
        bells: `. | . | . | . . . . . a6 f#6 d6 | . | . | a6 . . . a6 . . .                 | g6 - - - . . . .`,
        sparkle: '1 5 8 5 1 5 8 5 1 5 8 5 1 5 8 5',
        ukulele: 'x . . x . . x .',
        bass: '1 1 8 1 1 8 1 5',
        kick: 'O O O O',
        clap: '. O . O | . O . O | . O . O | . O . . o o O O',
        shaker: 'o O o O o O o O',
      },
    },
  ],
};

/** A minor. Two toy armies march: strings run, horns call, drums push; the leading note g# keeps it tense. */
export const pvpTheme: Tune = {
  tempo: 144,
  loudness: -22,
  instruments: {
    ...drums,
    horns: { voices: horns, level: 0.17, pan: 0.1, echo: 1 },
    strings: { voices: shortStrings, level: 0.19, pan: -0.5, lowest: 'e4' },
    marimba: { voices: marimba, level: 0.42, pan: 0.35, echo: 0.75 },
    bass: { voices: buzzBass, level: 0.45, lowest: 'e2' },
  },
  sections: [
    {
      chords: 'Am | Am | F | G | Am | Am | Dm | E',
      parts: {
        horns: `a4 - - e5 - - d5 c5    | e5 - - - - . a4 b4     | c5 - - f5 - - e5 c5   | d5 - - - b4 - . . |
                a4 - - e5 - - f5 g5    | a5 - - e5 - - c5 e5    | f5 - e5 d5 - - a4 d5  | e5 - - - g#4 - b4 .`,
        strings: '1 . 1 1 5 . 1 1 8 . 1 1 5 . 3 1',
        bass: '1 . 1 1 . 1 1 .',
        drum: 'O . . o . . O . | O . . o . . O o',
        shaker: 'o O o O o O o O',
      },
    },
    {
      chords: 'Am | Am | F | G | Am | Am | Dm | E',
      parts: {
        horns: `a4 - - e5 - - d5 c5    | e5 - - - - . . .       | c5 - - f5 - - e5 c5   | d5 - - - - . . .  |
                a4 - - e5 - - f5 g5    | a5 - - c6 - - b5 a5    | f5 - a5 d6 - - c6 a5  | b5 - - - g#5 - e5 .`,
        marimba: `.                    | . . . . . a5 c6 e6     | .                     | . . . . . g5 b5 d6 |
                  . | . | . | . . . . b5 . g#5 .`,
        strings: '1 . 1 1 5 . 1 1 8 . 1 1 5 . 3 1',
        bass: '1 1 8 1 1 8 1 5',
        drum: 'O . . o . . O . | O . . o . . O o',
        clap: '. O . O',
        shaker: 'o O o O o O o O',
      },
    },
    {
      chords: 'F | G | Em | Am | F | G | E | E',
      parts: {
        marimba: `c6 - a5 f5 - a5 c6 . | b5 - g5 d5 - g5 b5 .   | g5 - b5 e6 - b5 g5 .  | a5 - c6 e6 - . . . |
                  c6 - a5 f6 - e6 c6 . | d6 - b5 g5 - b5 d6 .   | e6 - b5 g#5 - b5 e6 . | e6 . d6 . b5 . g#5 .`,
        horns: `f4 - - - a4 - - -      | g4 - - - b4 - - -      | g4 - - - b4 - - -     | a4 - - - - - . .  |
                f4 - - - a4 - - -      | g4 - - - b4 - - -      | b4 - - - - - - -      | e5 - - - g#4 - b4 -`,
        strings: '. . x . . x . .',
        bass: '1 - . 1 . . 5 .',
        drum: 'O . . . o . . . | O . . . o . . . | O . . . o . . . | O . . o . o O O',
        shaker: '. O . O',
      },
    },
    {
      chords: 'Am | F | C | G | Am | F | Dm | E',
      parts: {
        horns: `e5 - - a5 - - g5 e5    | f5 - - c5 - - a4 c5    | e5 - - g5 - - e5 c5   | d5 - - - b4 - d5 . |
                e5 - - a5 - - b5 c6    | a5 - - f5 - - a5 c6    | d6 - - a5 - - f5 a5   | b5 - g#5 - e5 - . .`,
        marimba: `. | . . . . . a5 c6 f6 | . | . . . . . b5 d6 g6 |
                  . | . . . . . a5 c6 f6 | . | . . . . . b5 g#5 e5`,
        strings: '1 . 1 1 5 . 1 1 8 . 1 1 5 . 3 1',
        bass: '1 1 8 1 1 8 1 5',
        drum: 'O . . o . . O . | O . . o . . O o | O . . o . . O . | O . o o O . O O',
        clap: '. O . O',
        shaker: 'o O o O o O o O',
      },
    },
  ],
};
