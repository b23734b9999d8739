// Reloads the page when an update has removed files that it still needs. That can even be the game's main script.
// Therefore this file needs no other one, has the same name in every build, runs before all other scripts, and only
// uses what the oldest browsers know: the build copies it unchanged.
(() => {
  /** Minimum time between two reloads, in ms. */
  const RELOAD_INTERVAL = 60000;
  /** Time from one attempt to the next after the main script has failed to load, in ms. */
  const RETRY_DELAY = 5000;
  /** Maximum time to wait for the server, in ms. The game may be waiting for the result before it starts. */
  const TIMEOUT = 10000;
  /** Key of the time of the last reload in the browser's storage. */
  const LAST_RELOAD = 'restarted';
  let isChecking = false;

  /** Reloads the page if the server can deliver it, at most once a minute. */
  async function reloadForUpdate() {
    if (isChecking) return;
    isChecking = true;
    try {
      if (Math.abs(Date.now() - Number(localStorage.getItem(LAST_RELOAD))) < RELOAD_INTERVAL) return;
      const request = new AbortController();
      setTimeout(() => request.abort(), TIMEOUT);
      // `reload` also replaces the page in the browser's cache.
      const response = await fetch(location.href, { cache: 'reload', signal: request.signal });
      await response.text();
      if (!response.ok) return;
      localStorage.setItem(LAST_RELOAD, String(Date.now()));
      location.reload();
    } catch {
      // Stay on this page. Without a connection, a reload would only show the browser's error page. Without storage,
      // the page would reload again and again.
    } finally {
      isChecking = false;
    }
  }

  window.reloadForUpdate = reloadForUpdate;

  /** Matches the game's main script, but not scripts that others have added to the page. */
  const MAIN_SCRIPT = 'script[type=module][src^="./"]';
  addEventListener(
    'error',
    ({ target }) => {
      if (!(target instanceof Element && target.matches(MAIN_SCRIPT))) return;
      reloadForUpdate();
      setInterval(reloadForUpdate, RETRY_DELAY);
    },
    // Errors of scripts don't bubble, so they are only seen in the capture phase.
    true,
  );
})();
