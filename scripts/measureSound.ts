import { writeFileSync } from 'node:fs';
import { createRandom } from '../src/battle/core/random.ts';
import type { MapRecord } from '../src/core/records.ts';
import { PAGE } from '../src/data/pages.ts';
import { battleSounds, effects } from '../src/data/sounds/effects.ts';
import { mainTheme } from '../src/data/sounds/music.ts';
import { Performer } from '../src/engine/audio/effect.ts';
import { type Rendered, render } from '../src/engine/audio/render.ts';
import { mix } from '../src/engine/audio/synth.ts';
import { BACKGROUND, FADE } from '../src/engine/audio/webAudio.ts';
import { startGame } from '../tests/startGame.ts';

/**
 * How loud a lively minute of battle is: the game runs without a screen, and what the browser would play is mixed
 * here. Prints the levels and, if a folder is named, writes the minute there as sound.wav.
 *
 *     npx tsx scripts/measureSound.ts [folder]
 */

const SECONDS = 60;
const RATE = 48_000;

/** In decibels: the battle keeps this close to the music, and nothing comes closer to the limit than that. */
const NEAR = 6;
const ROOM = 3;

const STAGE = 60;
/** Levels of the cannons with their cells; "s" is for shadow. */
const FIELD = 's8 20, 8 22, s8 23, 8 41, s8 33, s8 13, 8 10, s8 43, 8 30, 7 01, 7 03, s5 04, 6 24, 5 44';

const mapBox = FIELD.split(', ').map((text): MapRecord => {
  const [, shadow, lv, x, y] = /(s?)(\d+) (\d)(\d)/.exec(text)!;
  return { type: shadow ? 2 : 1, lv: Number(lv), x: Number(x), y: Number(y) };
});

/** What the minute plays, each with its second. */
function play(): [name: string, at: number][] {
  const { audio, bottom, frames, seconds } = startGame({
    save: { userData: { firstGame: false, stage: STAGE, bestStage: STAGE }, boxData: { mapBox } },
  });
  seconds(5);
  const played: [string, number][] = [];
  let tick = 0;
  audio.playEffect = (name) => played.push([name, tick / 60]);
  for (; tick < SECONDS * 60; tick++) {
    // A player builds now and then.
    if (tick % 480 === 0) bottom.btnEvent(undefined, PAGE.battle);
    frames(1);
  }
  return played;
}

type Track = Float32Array<ArrayBuffer>[];
const silence = (): Track => [0, 1].map(() => new Float32Array(SECONDS * RATE));

function add(track: Track, { channels, rate }: Rendered, at = 0, speed = 1, level = 1): void {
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

/** What high and deep tones count to the ear: ITU-R BS.1770, at this rate. */
const WEIGHTS = [
  [1.53512485958697, -2.69169618940638, 1.19839281085285, -1.69065929318241, 0.73248077421585],
  [1, -2, 1, -1.99004745483398, 0.99007225036621],
];

function weighed(samples: Float32Array): Float32Array {
  return WEIGHTS.reduce((heard, [b0, b1, b2, a1, a2]) => {
    let [x1, x2, y1, y2] = [0, 0, 0, 0];
    return heard.map((x) => {
      const y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
      [x1, x2, y1, y2] = [x, x1, y, y1];
      return y;
    });
  }, samples);
}

/** In decibels, over the parts where something sounds. */
function loudness(track: Track): number {
  const part = 0.4 * RATE;
  const energies = new Array<number>(SECONDS / 0.4).fill(0);
  for (const side of track) {
    weighed(side).forEach((sample, i) => {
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

// The same minute each time.
Math.random = createRandom(1);
const [music, battle, rest] = [silence(), silence(), silence()];
for (const tune of render({ tunes: { mainTheme } })) add(music, tune);

const sounds = [...render({ effects })];
const performer = new Performer();
const counts: Record<string, number> = {};
const covered = new Uint8Array(SECONDS * RATE);
for (const [name, at] of play()) {
  counts[name] = (counts[name] ?? 0) + 1;
  const { overMusic } = effects[name];
  const takes = sounds.filter((sound) => sound.name === name);
  const { take, speed, level } = performer.play(name, effects[name], takes, at);
  add(battleSounds.has(name) && !overMusic ? battle : rest, take, at, speed, level);
  if (overMusic) covered.fill(1, at * RATE, at * RATE + take.channels[0].length);
}

const all = music.map((side, i) => {
  let gain = 1;
  return side.map((sample, at) => {
    gain += ((covered[at] ? BACKGROUND : 1) - gain) * (4 / FADE / RATE);
    return sample * gain + battle[i][at] + rest[i][at];
  });
});
const peak = 20 * Math.log10(Math.max(...all.map((side) => side.reduce((top, it) => Math.max(top, Math.abs(it)), 0))));
const between = loudness(music) - loudness(battle);

const say = (level: number): string => `${level.toFixed(1)} dB`;
console.log(
  Object.entries(counts)
    .map((entry) => entry.join(' '))
    .join(', '),
);
console.log(`music ${say(loudness(music))}, battle ${say(loudness(battle))}, all else ${say(loudness(rest))}`);
console.log(`${say(between)} between music and battle (at most ${NEAR}), peak ${say(peak)} (at most -${ROOM})`);
if (process.argv[2]) writeWav(`${process.argv[2]}/sound.wav`, all);
if (Math.abs(between) > NEAR || peak > -ROOM) process.exitCode = 1;
