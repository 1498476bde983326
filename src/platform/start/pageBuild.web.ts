export const hasAllCode = false;

/** Loads the page anew when the server has a newer build, which lacks the scripts of this one. Never fails. */
export const reloadIfReplaced = async () => {
  const own = document.querySelector<HTMLScriptElement>('body script[src]:last-of-type');
  try {
    const page = await fetch('/', { cache: 'no-store', headers: { Accept: 'text/html' } });
    const text = page.ok && (await page.text());
    if (own && text && !text.includes(new URL(own.src).pathname)) location.reload();
  } catch {
    // No connection: nothing to compare with.
  }
};

/** At most as long as the limit. */
export const untilOnline = (limitMs: number) =>
  new Promise<void>((resolve) => {
    const end = () => {
      clearTimeout(timer);
      removeEventListener('online', end);
      resolve();
    };
    const timer = setTimeout(end, limitMs);
    addEventListener('online', end);
  });
