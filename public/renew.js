// An update may take away what an open page still needs, even its program: only a new page helps then. So this file
// stands alone, keeps its name, runs before all others, and comes as it is to the oldest browsers.
(() => {
  /** In ms: from one new page to the next, and from one question to the next. */
  const APART = 60000;
  const AGAIN = 5000;
  /** Whoever starts the game waits for the answer: a line that went dead must not hold him up. */
  const PATIENCE = 10000;
  const RENEWED = 'restarted';
  let asks = false;

  /** Loads the page anew if the server has one to give, at most once a minute. */
  async function renewPage() {
    if (asks) return;
    asks = true;
    try {
      if (Math.abs(Date.now() - Number(localStorage.getItem(RENEWED))) < APART) return;
      const patience = new AbortController();
      setTimeout(() => patience.abort(), PATIENCE);
      // Asked like this, the browser also forgets the page that it has kept.
      const answer = await fetch(location.href, { cache: 'reload', signal: patience.signal });
      await answer.text();
      if (!answer.ok) return;
      localStorage.setItem(RENEWED, String(Date.now()));
      location.reload();
    } catch {
      // Without a connection a new page would be the browser's own; where nothing can be noted, there would be no end.
    } finally {
      asks = false;
    }
  }

  window.renewPage = renewPage;

  /** The program, as the page names it. What others have added may fail. */
  const PROGRAM = 'script[type=module][src^="./"]';
  const failed = ({ target }) => {
    if (!(target instanceof Element && target.matches(PROGRAM))) return;
    renewPage();
    setInterval(renewPage, AGAIN);
  };
  addEventListener('error', failed, true);
})();
