import { writeFileSync } from 'node:fs';
import { createRandom } from '../src/battle/core/random.ts';
import { encodeNum } from '../src/core/encoding.ts';
import type { MapRecord } from '../src/core/records.ts';
import { PAGE } from '../src/data/pages.ts';
import { battleSounds, effects } from '../src/data/sounds/effects.ts';
import { mainTheme } from '../src/data/sounds/music.ts';
import { PlayVariation } from '../src/engine/audio/effect.ts';
import { type Rendered, render } from '../src/engine/audio/render.ts';
import { mix } from '../src/engine/audio/synth.ts';
import { FADE, LOWERED_MUSIC } from '../src/engine/audio/webAudio.ts';
import { startGame } from '../tests/startGame.ts';

/**
 * Measures how loud a minute of battle is, for each of the battles below. The game runs without a screen, and this
 * script mixes what the browser would play. Prints the levels. If a folder is given, writes the sound there as
 * lively.wav etc.
 *
 *     npx tsx scripts/measureSound.ts [folder]
 */

const SECONDS = 60;
const RATE = 48_000;

/** Maximum difference between battle and music, in decibels. */
const MAX_DIFFERENCE = 6;
/** Minimum distance of the peak from full volume, in decibels. */
const MIN_HEADROOM = 3;

/** Index of the stage, then level and cell of each cannon. "s" marks a shadow cannon. */
const BATTLES = {
  lively: [60, 's8 20, 8 22, s8 23, 8 41, s8 33, s8 13, 8 10, s8 43, 8 30, 7 01, 7 03, s5 04, 6 24, 5 44'],
  boss: [84, 's9 20, 9 22, s9 23, 9 41, s9 33, s9 13, 9 10, s9 43, 9 30, 8 01, 8 03, s8 04, 8 24, 8 44'],
  defeat: [60, 's5 20, 5 22, s4 23, 5 41'],
  late: [300, 's13 20, 14 22, s15 23, 16 41, s17 33, s18 13, 18 10, s14 43, 13 30, 15 01, 17 03, s16 04, 19 24, 20 44'],
} as const;

const fieldOf = (cannons: string) =>
  cannons.split(', ').map((text, index): MapRecord => {
    const [, shadow, level, x, y] = /(s?)(\d+) (\d)(\d)/.exec(text)!;
    const lv = Number(level);
    const d = lv > 12 ? { i: index, l: encodeNum(20), star: encodeNum(3), tf: encodeNum(0.5) } : undefined;
    return { type: shadow ? 2 : 1, lv, x: Number(x), y: Number(y), d };
  });

/** Returns the sounds of the minute, each with its time in seconds. */
function recordBattle([stage, cannons]: (typeof BATTLES)[keyof typeof BATTLES]): [name: string, at: number][] {
  const { audio, bottom, frames, Main, seconds } = startGame({
    save: { userData: { firstGame: false, stage, bestStage: stage }, boxData: { mapBox: fieldOf(cannons) } },
  });
  seconds(5);
  const played: [string, number][] = [];
  let tick = 0;
  audio.playEffect = (name) => played.push([name, tick / 60]);
  for (; tick < SECONDS * 60; tick++) {
    // Build a cannon from time to time, as a player would.
    if (tick % 480 === 0) bottom.btnEvent(undefined, PAGE.battle);
    // Close reward popups after a while.
    if (tick % 120 === 0) Main.hidePop();
    frames(1);
  }
  return played;
}

type Track = Float32Array<ArrayBuffer>[];
const silence = (): Track => [0, 1].map(() => new Float32Array(SECONDS * RATE));

/** Adds a sound to a track. `at` is its start in seconds. */
function mixInto(track: Track, { channels, rate }: Rendered, at = 0, speed = 1, level = 1): void {
  const step = (speed * rate) / RATE;
  const start = Math.round(at * RATE);
  track.forEach((side, i) => {
    const samples = channels[i % channels.length];
    const length = Math.min((samples.length - 1) / step, side.length - start);
    const stretched = Float32Array.from({ length }, (_, to) => {
      const from = Math.floor(to * step);
      return samples[from] + (samples[from + 1] - samples[from]) * (to * step - from);
    });
    mix(side, stretched, start, level);
  });
}

/** Filters that weigh frequencies like the human ear (ITU-R BS.1770), for this sample rate. */
const EAR_FILTERS = [
  [1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585],
  [1, -2, 1, -1.99004745483398, 0.99007225036621],
];

/** Returns the samples as loud as people hear them. */
function weighted(samples: Float32Array): Float32Array {
  return EAR_FILTERS.reduce((heard, [b0, b1, b2, a1, a2]) => {
    let [x1, x2, y1, y2] = [0, 0, 0, 0];
    return heard.map((x) => {
      const y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
      [x1, x2, y1, y2] = [x, x1, y, y1];
      return y;
    });
  }, samples);
}

/** Returns the loudness in decibels, without the silent parts. */
function loudness(track: Track): number {
  const part = 0.4 * RATE;
  const energies = new Array<number>(SECONDS / 0.4).fill(0);
  for (const side of track) {
    weighted(side).forEach((sample, i) => {
      energies[Math.floor(i / part)] += sample ** 2 / part;
    });
  }
  const meanAbove = (least: number): number => {
    const loud = energies.filter((energy) => energy > least);
    return loud.reduce((sum, energy) => sum + energy, 0) / loud.length;
  };
  return 10 * Math.log10(meanAbove(meanAbove(1e-7) / 10)) - 0.691;
}

function writeWav(file: string, [left, right]: Track): void {
  const sound = Int16Array.from({ length: 2 * left.length }, (_, i) => (i % 2 ? right : left)[i >> 1] * 32767);
  const [riff, wave, format, data] = [0x46464952, 0x45564157, 0x20746d66, 0x61746164];
  const size = sound.byteLength;
  const head = [riff, size + 36, wave, format, 16, 0x00020001, RATE, 4 * RATE, 0x00100004, data, size];
  writeFileSync(file, Buffer.concat([Uint32Array.from(head), sound].map(({ buffer }) => Buffer.from(buffer))));
}

// Use a fixed seed, so that each run measures the same minutes.
Math.random = createRandom(1);
const sounds = [...render({ effects })];
const tunes = [...render({ tunes: { mainTheme } })];
const decibels = (level: number): string => `${level.toFixed(1)} dB`;

function measure(title: keyof typeof BATTLES): void {
  const [music, battle, others] = [silence(), silence(), silence()];
  for (const tune of tunes) mixInto(music, tune);

  const variation = new PlayVariation();
  const counts: Record<string, number> = {};
  const covered = new Uint8Array(SECONDS * RATE);
  for (const [name, at] of recordBattle(BATTLES[title])) {
    counts[name] = (counts[name] ?? 0) + 1;
    const { overMusic } = effects[name];
    const takes = sounds.filter((sound) => sound.name === name);
    const { take, speed, level } = variation.play(name, effects[name], takes, at);
    mixInto(battleSounds.has(name) && !overMusic ? battle : others, take, at, speed, level);
    if (overMusic) covered.fill(1, at * RATE, at * RATE + take.channels[0].length);
  }

  const all = music.map((side, i) => {
    let gain = 1;
    return side.map((sample, at) => {
      gain += ((covered[at] ? LOWERED_MUSIC : 1) - gain) * (4 / FADE / RATE);
      return sample * gain + battle[i][at] + others[i][at];
    });
  });
  const loudest = all.map((side) => side.reduce((highest, sample) => Math.max(highest, Math.abs(sample)), 0));
  const peak = 20 * Math.log10(Math.max(...loudest));
  const between = loudness(music) - loudness(battle);

  const heard = Object.entries(counts).map((entry) => entry.join(' '));
  console.log(`${title}: ${heard.join(', ')}`);
  console.log(
    `music ${decibels(loudness(music))}, battle ${decibels(loudness(battle))}, all else ${decibels(loudness(others))}`,
  );
  console.log(
    `${decibels(between)} between music and battle (at most ${MAX_DIFFERENCE}), peak ${decibels(peak)} (at most -${MIN_HEADROOM})\n`,
  );
  if (process.argv[2]) writeWav(`${process.argv[2]}/${title}.wav`, all);
  if (Math.abs(between) > MAX_DIFFERENCE || peak > -MIN_HEADROOM) process.exitCode = 1;
}

for (const title of Object.keys(BATTLES)) measure(title as keyof typeof BATTLES);
