/**
 * Largest accepted age of an answer from a shared cache, in seconds. The date of older answers is useless: some caches
 * repeat the old date, others send the current one.
 */
const MAX_AGE = 5;

/**
 * Asks the server of this page for the current time, in ms since 1970. Returns undefined if the server doesn't answer
 * within `timeout` ms or sends no valid date.
 */
export async function pageServerTime(timeout: number): Promise<number | undefined> {
  const request = new AbortController();
  const timer = setTimeout(() => request.abort(), timeout);
  // `performance.now()` would miss the time that the device slept before the answer was handled.
  const sent = Date.now();
  const url = new URL(location.href);
  // No shared cache has an answer for this address yet.
  url.searchParams.set('time', String(sent));
  try {
    const { headers } = await fetch(url, { method: 'HEAD', cache: 'no-store', signal: request.signal });
    const roundTrip = Date.now() - sent;
    if (roundTrip < 0 || roundTrip > timeout || Number(headers.get('Age')) > MAX_AGE) return undefined;
    const time = Date.parse(headers.get('Date') ?? '') + roundTrip / 2;
    return Number.isFinite(time) ? time : undefined;
  } catch {
    return undefined;
  } finally {
    clearTimeout(timer);
  }
}
