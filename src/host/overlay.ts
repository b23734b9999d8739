export type VideoOutcome = 'success' | 'cancel' | 'fail';

/** What the host can lay over the game. */
export interface Overlay {
  /** Answers once. */
  playVideo(done: (outcome: VideoOutcome) => void): void;
  toast(text: string): void;
  /** Another source of videos, where the page has one. It answers only when the reward is earned. */
  readonly secondVideo?: (earned: () => void) => void;
}
