import { hertz, keyOf, mix, renderSound, setLoudness, type Voice } from './synth.ts';

/**
 * A tune in text notation: bars are separated by "|", and the marks in a bar are equally long.
 *
 *     e5 c#6     a note                        1 3 5 7   a tone of the current chord; 8 is the root an octave higher
 *     -          holds the last note           x         the whole chord
 *     .          silence                       o O       a drum, soft or loud
 *
 * A part that has fewer bars than its section is repeated.
 */
export interface Tune {
  /** Beats per minute; a bar has four. */
  tempo: number;
  /** Delay of the second half of a beat, in beats. */
  swing?: number;
  loudness: number;
  instruments: Record<string, Instrument>;
  sections: { chords: string; parts: Record<string, string> }[];
}

export interface Instrument {
  voices: Voice[];
  level: number;
  /** From -1 (left) to 1 (right). */
  pan?: number;
  /** Lowest note for chord tones, such as "c4". */
  lowest?: string;
  /** Delay of a softer echo on the other side, in beats. */
  echo?: number;
}

interface Note {
  part: string;
  /** Note number, see `keyOf`; undefined for drums. */
  key?: number;
  /** In beats from the start of the tune. */
  start: number;
  length: number;
  level: number;
}

/** Delay between the notes of a chord, in beats. */
const STRUM = 0.02;
const ECHO_LEVEL = 0.28;

/** Renders the left and the right channel of a tune, ready to be looped without a gap. */
export function renderTune(tune: Tune, rate: number): Float32Array<ArrayBuffer>[] {
  /** Samples per beat. */
  const beat = (60 / tune.tempo) * rate;
  const beats = 4 * tune.sections.reduce((bars, section) => bars + barsOf(section.chords).length, 0);
  const channels = [0, 1].map(() => new Float32Array(Math.round(beats * beat)));
  /** Rendered notes, because most of them occur several times. */
  const rendered = new Map<string, Float32Array>();

  for (const note of notesOf(tune)) {
    const instrument = tune.instruments[note.part];
    const start = Math.round(swung(note.start, tune.swing) * beat);
    const length = Math.round(swung(note.start + note.length, tune.swing) * beat) - start;
    const dependsOnLength = instrument.voices.some((voice) => voice.hold === 'note');
    const name = `${note.part} ${note.key} ${dependsOnLength && length}`;
    let sound = rendered.get(name);
    if (!sound) {
      const pitch = note.key === undefined ? 1 : hertz(note.key);
      sound = renderSound(instrument.voices, rate, pitch, length / rate);
      rendered.set(name, sound);
    }
    const right = (1 + (instrument.pan ?? 0)) / 2;
    const level = instrument.level * note.level;
    const sides = [Math.sqrt(1 - right) * level, Math.sqrt(right) * level];
    channels.forEach((channel, side) => {
      mix(channel, sound, start, sides[side]);
      if (instrument.echo)
        mix(channel, sound, start + Math.round(instrument.echo * beat), sides[1 - side] * ECHO_LEVEL);
    });
  }
  setLoudness(channels, tune.loudness, rate);
  return channels;
}

/** Converts the written parts of a tune to notes. */
function notesOf(tune: Tune): Note[] {
  const notes: Note[] = [];
  let sectionStart = 0;
  for (const { chords, parts } of tune.sections) {
    const chordBars = barsOf(chords);
    for (const [part, text] of Object.entries(parts)) {
      const lowest = keyOf(tune.instruments[part].lowest ?? 'c4');
      const bars = barsOf(text);
      let last: Note[] = [];
      chordBars.forEach((chordBar, bar) => {
        const marks = bars[bar % bars.length];
        const length = 4 / marks.length;
        marks.forEach((mark, i) => {
          const chord = chordTones(chordBar[Math.floor((i / marks.length) * chordBar.length)]);
          if (mark === '-') {
            for (const note of last) note.length += length;
            return;
          }
          const start = sectionStart + 4 * bar + i * length;
          const accent = start % 2 === 0 ? 1 : start % 1 === 0 ? 0.9 : 0.78;
          last = keysOf(mark, chord, lowest).map((key, string) => ({
            part,
            key,
            start: start + string * STRUM,
            length,
            level: mark === 'o' ? 0.5 : accent,
          }));
          notes.push(...last);
        });
      });
    }
    sectionStart += 4 * chordBars.length;
  }
  return notes;
}

function barsOf(text: string): string[][] {
  return text.split('|').map((bar) => bar.trim().split(/\s+/));
}

function keysOf(mark: string, chord: number[], lowest: number): (number | undefined)[] {
  const above = (tone: number) => lowest + ((tone - lowest + 120) % 12);
  if (mark === '.') return [];
  if (mark === 'o' || mark === 'O') return [undefined];
  if (mark === 'x') return chord.map(above).sort((a, b) => a - b);
  if (mark === '8') return [above(chord[0]) + 12];
  const key = /^\d$/.test(mark) ? above(chord[(Number(mark) - 1) / 2]) : keyOf(mark);
  if (Number.isNaN(key)) throw new Error(`Not a mark, or not in this chord: "${mark}"`);
  return [key];
}

/** Returns the tones of a chord such as "C", "F#m", "G7" or "Dm7" as note numbers from 0 to 11, root first. */
function chordTones(name: string): number[] {
  const [, root, minor, seventh] = /^([A-G]#?)(m?)(7?)$/.exec(name) ?? [];
  if (!root) throw new Error(`Not a chord: "${name}"`);
  const steps = [0, minor ? 3 : 4, 7, ...(seventh ? [10] : [])];
  return steps.map((step) => (keyOf(`${root.toLowerCase()}0`) + step) % 12);
}

function swung(beats: number, swing = 0): number {
  const part = beats % 1;
  return beats + 2 * swing * Math.min(part, 1 - part);
}
