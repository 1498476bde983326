// From the address to the first chat, out of the cache, beside a page of one line in the same framework.
import { execFileSync } from 'node:child_process';

import { launchPlainBrowser } from './plainBrowser';
import { SLOWDOWN } from './slowedDown';
import { report } from './table';
import { startServer, type LocalServer } from '../../server/start';

const ME = 1;
const WARM_UPS = 3;
const ROUNDS = 21;

let servers: LocalServer[];
let browser: Awaited<ReturnType<typeof launchPlainBrowser>>;

/** Tells when the first row can be seen: nothing with a colour of its own covers it. */
const watchFirstRow = (token: string) => `
  let tell;
  window.result = new Promise((resolve) => (tell = resolve));
  const isSeen = (row) => {
    const { x, y, width, height } = row.getBoundingClientRect();
    const painted = document
      .elementsFromPoint(x + width / 2, y + height / 2)
      .find((element) => !/transparent|, 0\\)/.test(getComputedStyle(element).backgroundColor));
    return !painted || painted.contains(row) || row.contains(painted);
  };
  const look = () => {
    const row = document.querySelector('[role=button]:not([aria-label])');
    if (row && isSeen(row)) tell(performance.now());
    else requestAnimationFrame(look);
  };
  if (location.protocol === 'http:') {
    localStorage.setItem('secure:auth_jwt', '${token}');
    requestAnimationFrame(look);
  }
`;

/**
 * Sorts the given list itself. Of 21 times it takes index 10, the middle one.
 */
const median = (times: number[]) => times.sort((a, b) => a - b)[Math.floor(times.length / 2)];

beforeAll(async () => {
  // Has to be done before the servers start, as one of them serves `.cache/bare-page`.
  execFileSync('script/page', ['bare-page'], { stdio: 'inherit' });
  servers = await Promise.all(
    ['.cache/page', '.cache/bare-page'].map((pageDir) =>
      startServer({ port: 0, pageDir, quiet: true }),
    ),
  );
  browser = await launchPlainBrowser();
}, 300_000);

afterAll(async () => {
  await browser.close();
  for (const server of servers) await server.close();
});

test('the start, beside a bare page', async () => {
  // Index 0 is the app and 1 the bare page, in the order in which the servers were started; the
  // medians are taken apart by it at the end.
  const times: number[][] = [[], []];
  for (let round = 0; round < WARM_UPS + ROUNDS; round++) {
    // The two take turns within a round, so a slow spell of the machine falls on both.
    for (const [i, server] of servers.entries()) {
      const script = watchFirstRow(server.tokenFor(ME));
      // Rounds 0 to 2 fill the cache and aren't counted; 3 to 23 give 21 times for each page.
      const isWarm = round >= WARM_UPS;
      // Uncounted visits stay open longer, so that the browser can write down what later ones
      // read.
      const restMs = isWarm ? 500 : 2000;
      const time = await browser.visit(server.url, { script, slowdown: SLOWDOWN, restMs });
      if (isWarm) times[i].push(Number(time));
    }
  }
  const [app, bare] = times.map(median);
  report('from the address to one line of text', bare, 'ms');
  report('from the address to the first chat', app, 'ms');
  // A ratio depends less on the speed of the machine than milliseconds do.
  report('the start beside that of the bare page', app / bare, 'times', 2);
});
