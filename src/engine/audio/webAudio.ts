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

interface Track {
  source: AudioBufferSourceNode;
  gain: GainNode;
}

function openMixer(): Mixer {
  const context = new AudioContext();
  const master = new GainNode(context);
  const music = new GainNode(context);
  music.connect(master).connect(context.destination);
  return { context, master, music };
}

/** Plays sounds through Web Audio. Browsers allow none before the first touch, so the mixer is created then. */
export function webAudio(): AudioOutput {
  /** Rendered sounds: one buffer for a tune, and one for each take of an effect. */
  const buffers = new Map<string, AudioBuffer[]>();
  const variation = new PlayVariation();
  const effects: Record<string, Effect> = {};
  const requested = new Set<string>();
  let mixer: Mixer | undefined;
  /** Name of the tune that should play. */
  let currentTune: string | undefined;
  let track: Track | undefined;
  let suspended = false;
  let suspendTimer: ReturnType<typeof setTimeout> | undefined;

  function fade(gain: GainNode, to: number, from = gain.context.currentTime): void {
    gain.gain.setTargetAtTime(to, from, FADE / 4);
  }

  function receive({ name, rate, channels }: Rendered): void {
    const buffer = new AudioBuffer({
      length: channels[0].length,
      numberOfChannels: channels.length,
      sampleRate: rate,
    });
    channels.forEach((channel, side) => {
      buffer.copyToChannel(channel, side);
    });
    buffers.set(name, [...(buffers.get(name) ?? []), buffer]);
    if (name === currentTune) startTrack();
  }

  function render(sounds: Sounds): void {
    let worker: Worker;
    try {
      worker = new Worker(new URL('./renderWorker.ts', import.meta.url), { type: 'module' });
    } catch {
      // The embedding page may forbid workers. The game then stays silent.
      return;
    }
    worker.onmessage = ({ data }: MessageEvent<Rendered>) => receive(data);
    worker.onerror = () => setTimeout(render, RETRY_MS, sounds);
    worker.postMessage(sounds);
  }

  /** Returns the sounds that were not requested before, and marks them as requested. */
  function selectNew<T>(sounds: Record<string, T> = {}): Record<string, T> {
    return Object.fromEntries(Object.entries(sounds).filter(([name]) => !requested.has(name) && requested.add(name)));
  }

  function stopTrack(): void {
    if (!track) return;
    fade(track.gain, 0);
    track.source.stop(track.gain.context.currentTime + FADE);
    track = undefined;
  }

  function startTrack(): void {
    const buffer = currentTune && buffers.get(currentTune)?.[0];
    if (!mixer || !buffer || track) return;
    const gain = new GainNode(mixer.context, { gain: 0 });
    const source = new AudioBufferSourceNode(mixer.context, { buffer, loop: true });
    source.connect(gain).connect(mixer.music);
    source.start();
    fade(gain, 1);
    track = { source, gain };
  }

  function run(): void {
    // This fails while a phone call uses the speaker. The next touch tries again.
    if (!suspended) mixer?.context.resume().catch(() => {});
  }

  function touched(): void {
    if (!mixer) {
      mixer = openMixer();
      startTrack();
    }
    run();
  }
  for (const event of ['pointerup', 'touchend', 'keydown']) {
    addEventListener(event, touched, { capture: true, passive: true });
  }

  return {
    load(sounds) {
      const added = { effects: selectNew(sounds.effects), tunes: selectNew(sounds.tunes) };
      Object.assign(effects, added.effects);
      if (Object.keys({ ...added.effects, ...added.tunes }).length > 0) render(added);
    },

    playEffect(name, higher = 0) {
      const takes = buffers.get(name);
      if (!mixer || !takes || suspended) return;
      const { context, master, music } = mixer;
      // Skip sounds while the audio context is paused, or they would all play at once later. Only the touch that has
      // just created the context is heard, as soon as it runs.
      if (context.state !== 'running' && context.currentTime > 0) return;
      // Each pitch counts as an effect of its own, so that rising notes don't become softer.
      const { take, speed, level } = variation.play(name + higher, effects[name], takes, context.currentTime);
      const source = new AudioBufferSourceNode(context, { buffer: take, playbackRate: speed * 2 ** (higher / 12) });
      source.connect(new GainNode(context, { gain: level })).connect(master);
      source.start();
      if (!effects[name].overMusic) return;
      music.gain.cancelScheduledValues(context.currentTime);
      fade(music, LOWERED_MUSIC);
      fade(music, 1, context.currentTime + take.duration);
    },

    playMusic(name) {
      currentTune = name;
      stopTrack();
      startTrack();
    },

    suspend() {
      suspended = true;
      if (!mixer) return;
      const { context, master } = mixer;
      fade(master, 0);
      clearTimeout(suspendTimer);
      suspendTimer = setTimeout(() => context.suspend(), FADE * 1000);
    },

    resume() {
      suspended = false;
      clearTimeout(suspendTimer);
      if (!mixer) return;
      fade(mixer.master, 1);
      run();
    },
  };
}
