export type VideoOutcome = 'success' | 'cancel' | 'fail';

/** What the host can show on top of the game. */
export interface Overlay {
  /** Plays a video and reports the result once. */
  playVideo(done: (outcome: VideoOutcome) => void): void;
  toast(text: string): void;
  /** Shows a text until the returned function is called. */
  showNotice(text: string): () => void;
  /** Another source of videos, if the page has one. It only calls back if the player has earned the reward. */
  readonly secondVideo?: (earned: () => void) => void;
}
