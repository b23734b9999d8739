/** A constant value, or one that glides from the first number to the second while the voice sounds. */
type Glide = number | [from: number, to: number];

/** One layer of a sound. Times in seconds, levels from 0 to 1. */
export interface Voice {
  wave: 'sine' | 'triangle' | 'square' | 'saw' | 'noise' | 'string';
  /** Name of a note, such as "a4". Instruments have none: they play the notes of the tune. */
  note?: string;
  /** Frequency in hertz; for a note, a multiple of its frequency. */
  pitch?: Glide;
  level?: number;
  /** Start time. */
  at?: number;
  attack?: number;
  /** Time at full level; "note" uses the written length of the note. */
  hold?: number | 'note';
  decay: number;
  /** Frequency modulation by a second sine: its frequency as a multiple of this one's, and its depth at the start. */
  fm?: [ratio: number, depth: number];
  /** Vibrato: cycles per second, and depth in semitones. */
  vibrato?: [rate: number, depth: number];
  filter?: [kind: 'low' | 'high' | 'band', cutoff: Glide];
}

/** Number of samples for which slowly changing values are calculated once. */
const CONTROL_STEP = 16;
const TURN = 2 * Math.PI;

const SEMITONES: Record<string, number> = { c: 0, d: 2, e: 4, f: 5, g: 7, a: 9, b: 11 };

/** Returns the number of a note: "c0" is 0, "a4" is 57, "c#6" is 73. */
export function keyOf(note: string): number {
  return SEMITONES[note[0]] + (note[1] === '#' ? 1 : 0) + 12 * Number(note.slice(-1));
}

/** Returns the frequency of a note number. */
export function hertz(key: number): number {
  return 440 * 2 ** ((key - 57) / 12);
}

/**
 * Mixes all voices of a sound. `pitch` multiplies the pitch of voices without a note, and `length` is the written
 * length of the note in seconds.
 */
export function renderSound(voices: Voice[], rate: number, pitch = 1, length = 0): Float32Array<ArrayBuffer> {
  const layers = voices.map((voice, index) => {
    const base = voice.note ? hertz(keyOf(voice.note)) : pitch;
    return renderVoice(voice, rate, base, length, index + 1);
  });
  const starts = voices.map((voice) => Math.round((voice.at ?? 0) * rate));
  const sound = new Float32Array(Math.max(...layers.map((layer, i) => starts[i] + layer.length)));
  layers.forEach((layer, i) => {
    mix(sound, layer, starts[i], voices[i].level ?? 1);
  });
  return sound;
}

/** Adds a sound to a track. If it is longer than the track, it continues at the start, because tracks are looped. */
export function mix(track: Float32Array, sound: Float32Array, start: number, level: number): void {
  let position = start % track.length;
  for (let i = 0; i < sound.length; i++) {
    track[position] += sound[i] * level;
    if (++position === track.length) position = 0;
  }
}

/**
 * Scales the channels of a sound so that its loudest tenth of a second has the given level in decibels. Low tones that
 * phone speakers can't play don't count.
 */
export function setLoudness(channels: Float32Array[], target: number, rate: number): void {
  const window = Math.round(rate / 10);
  const heard = channels.map((channel) => filter(channel.slice(), 'high', 250, rate));
  let energy = 0;
  let loudest = 0;
  for (let i = 0; i < heard[0].length; i++) {
    for (const channel of heard) energy += channel[i] ** 2 - (i < window ? 0 : channel[i - window] ** 2);
    if (energy > loudest) loudest = energy;
  }
  const scale = 10 ** (target / 20) / Math.sqrt(loudest / window / channels.length);
  for (const channel of channels) for (let i = 0; i < channel.length; i++) channel[i] *= scale;
}

function renderVoice(voice: Voice, rate: number, pitch: number, length: number, seed: number): Float32Array {
  const attack = voice.attack ?? 0.002;
  const hold = voice.hold === 'note' ? Math.max(0, length - attack) : (voice.hold ?? 0);
  const wave = new Float32Array(Math.ceil((attack + hold + voice.decay) * rate));
  if (voice.wave === 'noise') fillWithNoise(wave, seed);
  else if (voice.wave === 'string') pluck(wave, rate / (pitch * glide(voice.pitch ?? 1, 0)));
  else oscillate(wave, voice, pitch, rate);
  if (voice.filter) filter(wave, voice.filter[0], voice.filter[1], rate);
  return fade(wave, attack * rate, voice.decay * rate);
}

/** Returns the value at a point of the voice's duration, from 0 to 1. It changes fast at first, and then slowly. */
function glide(value: Glide, life: number): number {
  return typeof value === 'number' ? value : value[0] * (value[1] / value[0]) ** (life * (2 - life));
}

const waves = {
  sine: (phase: number) => Math.sin(TURN * phase),
  triangle: (phase: number) => 1 - 4 * Math.abs(phase - 0.5),
  saw: (phase: number, step: number) => 2 * phase - 1 - roundedJump(phase, step),
  square: (phase: number, step: number) => waves.saw(phase, step) - waves.saw((phase + 0.5) % 1, step),
};

/** Returns a correction around the jump of a saw wave, which avoids aliasing (PolyBLEP). */
function roundedJump(phase: number, step: number): number {
  if (phase < step) return -((1 - phase / step) ** 2);
  if (phase > 1 - step) return (1 - (1 - phase) / step) ** 2;
  return 0;
}

function oscillate(wave: Float32Array, voice: Voice, pitch: number, rate: number): void {
  const shape = waves[voice.wave as keyof typeof waves];
  const [ratio, depth] = voice.fm ?? [0, 0];
  const [swings, semitones] = voice.vibrato ?? [0, 0];
  let phase = 0;
  let step = 0;
  let bend = 0;
  for (let i = 0; i < wave.length; i++) {
    if (i % CONTROL_STEP === 0) {
      const life = i / wave.length;
      const vibrato = 2 ** ((semitones / 12) * Math.sin((TURN * swings * i) / rate));
      step = (pitch * glide(voice.pitch ?? 1, life) * vibrato) / rate;
      bend = (depth * (1 - life) ** 2) / TURN;
    }
    phase += step;
    const bent = bend ? phase + bend * Math.sin(TURN * ratio * phase) : phase;
    wave[i] = shape(bent - Math.floor(bent), step);
  }
}

/** Fills a wave with noise, which is always the same for the same seed. */
function fillWithNoise(wave: Float32Array, seed: number): void {
  let state = seed * 0x9e3779b1;
  for (let i = 0; i < wave.length; i++) {
    state = (Math.imul(state, 1664525) + 1013904223) | 0;
    wave[i] = state / 0x80000000;
  }
}

/**
 * Plucked string (Karplus-Strong): the first impulse runs through a delay line one period long, and becomes softer and
 * duller each time.
 */
function pluck(wave: Float32Array, period: number): void {
  const delay = Math.floor(period - 0.6);
  // An all-pass filter adds the fraction of a sample that is missing for the exact pitch.
  const fraction = period - 0.5 - delay;
  const tuning = (1 - fraction) / (1 + fraction);
  const impulse = Math.round(delay / 5);
  wave.fill(1, 0, impulse).fill(-impulse / (delay + 1 - impulse), impulse, delay + 1);
  let softened = 0;
  let tuned = 0;
  for (let i = delay + 1; i < wave.length; i++) {
    const next = 0.498 * (wave[i - delay] + wave[i - delay - 1]);
    tuned = tuning * (next - tuned) + softened;
    softened = next;
    wave[i] = tuned;
  }
}

/** Applies a state-variable filter in place. */
function filter<T extends Float32Array>(wave: T, kind: 'low' | 'high' | 'band', cutoff: Glide, rate: number): T {
  let [first, second, g, scale] = [0, 0, 0, 0];
  for (let i = 0; i < wave.length; i++) {
    if (i % CONTROL_STEP === 0) {
      g = Math.tan(Math.PI * Math.min(0.45, glide(cutoff, i / wave.length) / rate));
      scale = 1 / (1 + g * (g + 1));
    }
    const band = scale * (first + g * (wave[i] - second));
    const low = second + g * band;
    first = 2 * band - first;
    second = 2 * low - second;
    wave[i] = kind === 'low' ? low : kind === 'band' ? band : wave[i] - band - low;
  }
  return wave;
}

/** Fades a wave in and out, so that it never clicks. */
function fade(wave: Float32Array, attack: number, decay: number): Float32Array {
  for (let i = 0; i < attack; i++) wave[i] *= i / attack;
  const end = wave.length - 1;
  for (let i = Math.ceil(wave.length - decay); i <= end; i++) wave[i] *= ((end - i) / decay) ** 3;
  return wave;
}
