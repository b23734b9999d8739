import { type Effect, PlayVariation } from './effect.ts';
import type { AudioOutput, Sounds } from './output.ts';
import type { Rendered } from './render.ts';

/** Length of a fade in seconds. */
export const FADE = 0.3;
/** Volume of the music while an effect with `overMusic` plays. */
export const LOWERED_MUSIC = 1 / 3;
const RETRY_MS = 5000;

/**
 *     effects ------------+
 *     track -> music -> master -> speaker
 */
interface Mixer {
  context: AudioContext;
  master: GainNode;
  music: GainNode;
}

function openMixer(): Mixer {
  const context = new AudioContext();
  const master = new GainNode(context);
  const music = new GainNode(context);
  music.connect(master).connect(context.destination);
  return { context, master, music };
}

function fade(gain: GainNode, level: number, startTime = gain.context.currentTime): void {
  gain.gain.setTargetAtTime(level, startTime, FADE / 4);
}

function toBuffer({ rate, channels }: Rendered): AudioBuffer {
  const buffer = new AudioBuffer({
    length: channels[0].length,
    numberOfChannels: channels.length,
    sampleRate: rate,
  });
  channels.forEach((channel, side) => {
    buffer.copyToChannel(channel, side);
  });
  return buffer;
}

/** Renders sounds in a worker, each only once, and keeps them. */
class RenderedSounds {
  readonly effects: Record<string, Effect> = {};
  /** One buffer for a tune, and one for each take of an effect. */
  readonly #buffers = new Map<string, AudioBuffer[]>();
  readonly #requested = new Set<string>();
  readonly #onRendered: (name: string) => void;

  constructor(onRendered: (name: string) => void) {
    this.#onRendered = onRendered;
  }

  get(name: string): readonly AudioBuffer[] | undefined {
    return this.#buffers.get(name);
  }

  load(sounds: Sounds): void {
    const added = { effects: this.#selectNew(sounds.effects), tunes: this.#selectNew(sounds.tunes) };
    Object.assign(this.effects, added.effects);
    if (Object.keys({ ...added.effects, ...added.tunes }).length > 0) this.#render(added);
  }

  /** Returns the sounds that were not requested before, and marks them as requested. */
  #selectNew<T>(sounds: Record<string, T> = {}): Record<string, T> {
    const isNew = ([name]: [string, T]) => !this.#requested.has(name) && this.#requested.add(name);
    return Object.fromEntries(Object.entries(sounds).filter(isNew));
  }

  #render(sounds: Sounds): void {
    let worker: Worker;
    try {
      worker = new Worker(new URL('./renderWorker.ts', import.meta.url), { type: 'module' });
    } catch {
      // The embedding page may forbid workers. The game then stays silent.
      return;
    }
    worker.onmessage = ({ data }: MessageEvent<Rendered>) => this.#receive(data);
    worker.onerror = () => setTimeout(() => this.#render(sounds), RETRY_MS);
    worker.postMessage(sounds);
  }

  #receive(sound: Rendered): void {
    const { name } = sound;
    this.#buffers.set(name, [...(this.#buffers.get(name) ?? []), toBuffer(sound)]);
    this.#onRendered(name);
  }
}

class WebAudio implements AudioOutput {
  readonly #sounds = new RenderedSounds((name) => {
    if (name === this.#currentTune) this.#startTrack();
  });
  readonly #variation = new PlayVariation();
  #mixer?: Mixer;
  /** Name of the tune that should play. */
  #currentTune?: string;
  #track?: { source: AudioBufferSourceNode; gain: GainNode };
  #suspended = false;
  #suspendTimer?: ReturnType<typeof setTimeout>;

  constructor() {
    for (const event of ['pointerup', 'touchend', 'keydown']) {
      addEventListener(event, () => this.#touched(), { capture: true, passive: true });
    }
  }

  load(sounds: Sounds): void {
    this.#sounds.load(sounds);
  }

  playEffect(name: string, higher = 0): void {
    const takes = this.#sounds.get(name);
    if (!this.#mixer || !takes || this.#suspended) return;
    const { context, master, music } = this.#mixer;
    // Skip sounds while the audio context is paused, or they would all play at once later. Only the touch that has
    // just created the context is heard, as soon as it runs.
    if (context.state !== 'running' && context.currentTime > 0) return;
    const effect = this.#sounds.effects[name];
    // Each pitch counts as an effect of its own, so that rising notes don't become softer.
    const { take, speed, level } = this.#variation.play(name + higher, effect, takes, context.currentTime);
    const source = new AudioBufferSourceNode(context, { buffer: take, playbackRate: speed * 2 ** (higher / 12) });
    source.connect(new GainNode(context, { gain: level })).connect(master);
    source.start();
    if (!effect.overMusic) return;
    music.gain.cancelScheduledValues(context.currentTime);
    fade(music, LOWERED_MUSIC);
    fade(music, 1, context.currentTime + take.duration);
  }

  playMusic(name?: string): void {
    this.#currentTune = name;
    this.#stopTrack();
    this.#startTrack();
  }

  suspend(): void {
    this.#suspended = true;
    if (!this.#mixer) return;
    const { context, master } = this.#mixer;
    fade(master, 0);
    clearTimeout(this.#suspendTimer);
    this.#suspendTimer = setTimeout(() => context.suspend(), FADE * 1000);
  }

  resume(): void {
    this.#suspended = false;
    clearTimeout(this.#suspendTimer);
    if (!this.#mixer) return;
    fade(this.#mixer.master, 1);
    this.#run();
  }

  #touched(): void {
    if (!this.#mixer) {
      this.#mixer = openMixer();
      this.#startTrack();
    }
    this.#run();
  }

  #run(): void {
    // This fails while a phone call uses the speaker. The next touch tries again.
    if (!this.#suspended) this.#mixer?.context.resume().catch(() => {});
  }

  #startTrack(): void {
    const buffer = this.#currentTune && this.#sounds.get(this.#currentTune)?.[0];
    if (!this.#mixer || !buffer || this.#track) return;
    const { context, music } = this.#mixer;
    const gain = new GainNode(context, { gain: 0 });
    const source = new AudioBufferSourceNode(context, { buffer, loop: true });
    source.connect(gain).connect(music);
    source.start();
    fade(gain, 1);
    this.#track = { source, gain };
  }

  #stopTrack(): void {
    if (!this.#track) return;
    const { source, gain } = this.#track;
    fade(gain, 0);
    source.stop(gain.context.currentTime + FADE);
    this.#track = undefined;
  }
}

/** Plays sounds through Web Audio. Browsers allow none before the first touch, so the mixer is created then. */
export const webAudio = (): AudioOutput => new WebAudio();
