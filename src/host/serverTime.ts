/** Longest wait for the server's answer, in ms. */
const TIMEOUT_MS = 2000;

/**
 * Asks the server of this page for the current time, in ms since 1970. Returns undefined if the server doesn't answer in
 * time or sends no valid date.
 */
export async function pageServerTime(): Promise<number | undefined> {
  const request = new AbortController();
  const timeout = setTimeout(() => request.abort(), TIMEOUT_MS);
  // `performance.now()` would miss the time that the device slept before the answer was handled.
  const sent = Date.now();
  try {
    const { headers } = await fetch(location.href, { method: 'HEAD', cache: 'no-store', signal: request.signal });
    const roundTrip = Date.now() - sent;
    if (roundTrip < 0 || roundTrip > TIMEOUT_MS) return undefined;
    // A shared cache repeats the old date and adds the age of its copy, in seconds.
    const time = Date.parse(headers.get('Date') ?? '') + 1000 * Number(headers.get('Age')) + roundTrip / 2;
    return Number.isFinite(time) ? time : undefined;
  } catch {
    return undefined;
  } finally {
    clearTimeout(timeout);
  }
}
