/*
 * Checks that a page whose Worker constructor throws merely has no sound. Without an `expect`, the
 * test fails if creating, loading or playing throws.
 */
import { it, vi } from 'vitest';
import { webAudio } from '../../src/engine/audio/webAudio.ts';

it('stays silent if the page allows no workers', () => {
  vi.stubGlobal('addEventListener', () => {});
  vi.stubGlobal('Worker', function refuse() {
    throw new DOMException('Failed to construct', 'SecurityError');
  });
  const audio = webAudio();
  audio.load({ effects: { knock: { loudness: -20, voices: [{ wave: 'noise', decay: 0.1 }] } } });
  audio.playEffect('knock');
});
