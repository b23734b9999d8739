import type { AudioOutput } from './output.ts';
import { silentAudio } from './silent.ts';
import { webAudio } from './webAudio.ts';

export let audio: AudioOutput = typeof AudioContext === 'undefined' ? silentAudio() : webAudio();

export function useAudio(output: AudioOutput): void {
  audio = output;
}
