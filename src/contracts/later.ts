/** Rooms whose screens come later offer here what the present ones already ask of them. */

export interface ServerEventApi {
  /** Queued frames of a match are being applied at once. */
  fastTime: boolean;
}
