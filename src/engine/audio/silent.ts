import type { AudioOutput } from './output.ts';

interface SilentAudio extends AudioOutput {
  /** How often each effect was played. */
  readonly effects: Record<string, number>;
  readonly music: string | undefined;
  readonly suspended: boolean;
}

/** Audio for headless runs: records what would be played. */
export function silentAudio(): SilentAudio {
  const state = { effects: {} as Record<string, number>, music: undefined as string | undefined, suspended: false };
  return Object.assign(state, {
    load() {},
    playEffect(name: string) {
      state.effects[name] = (state.effects[name] ?? 0) + 1;
    },
    playMusic(name?: string) {
      state.music = name;
    },
    suspend() {
      state.suspended = true;
    },
    resume() {
      state.suspended = false;
    },
  });
}
