// A long video goes out through the app; the browser must send it piece by piece.
import {
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  truncateSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import { report } from './table';
import { startApp, type App } from '../browser/browser';

const [ME, FRIEND] = [1, 2];
const MEGABYTE = 1024 * 1024;
const CLIP = 'server/clips/snow.mp4';
const SIZE = 300 * MEGABYTE;

const folder = mkdtempSync(join(tmpdir(), 'bench-'));
const file = join(folder, 'long.mp4');
let app: App;

/** A clip of ours, followed by a box that players skip. */
const makeVideo = () => {
  const clip = readFileSync(CLIP);
  const skipped = Buffer.alloc(8);
  skipped.writeUInt32BE(SIZE - clip.length);
  skipped.write('free', 4);
  writeFileSync(file, Buffer.concat([clip, skipped]));
  truncateSync(file, SIZE);
};

const readProcess = (path: string) => {
  try {
    return readFileSync(`/proc/${path}`, 'utf8');
  } catch {
    // It has ended meanwhile.
    return '';
  }
};

/** Megabytes that the browser's processes, all descendants of this one, hold together. */
const browserMemory = () => {
  const parents = new Map(
    readdirSync('/proc')
      .filter((name) => /^\d+$/.test(name))
      .map((pid) => [pid, /\) \S+ (\d+)/.exec(readProcess(`${pid}/stat`))?.[1]]),
  );
  const isOurs = (pid?: string): boolean =>
    pid !== undefined && (pid === String(process.pid) || isOurs(parents.get(pid)));
  const kilobytes = [...parents.keys()]
    .filter((pid) => pid !== String(process.pid) && isOurs(pid))
    .map((pid) => Number(/^Pss:\s+(\d+)/m.exec(readProcess(`${pid}/smaps_rollup`))?.[1] ?? 0));
  return kilobytes.reduce((sum, part) => sum + part, 0) / 1024;
};

beforeAll(async () => {
  makeVideo();
  app = await startApp();
});
afterAll(async () => {
  rmSync(folder, { recursive: true });
  await app.close();
});

test('a video of 300 MB is never held in memory as a whole', async () => {
  const page = await app.openAs(ME, `/chat/user/${FRIEND}`);
  await page.getByRole('button', { name: 'Вложение' }).click();
  await page.getByRole('button', { name: 'Недавние' }).click();
  const chooser = page.waitForEvent('filechooser');
  await page.getByRole('menuitem', { name: 'С компьютера…' }).click();
  await (await chooser).setFiles(file);
  // Until it has been read, the gallery shows what it showed before.
  await page.getByRole('checkbox').nth(1).waitFor({ state: 'detached' });
  await page.getByRole('checkbox', { name: 'Выбрать' }).first().click();

  const before = browserMemory();
  let most = before;
  const timer = setInterval(() => (most = Math.max(most, browserMemory())), 100);
  await page.getByRole('button', { name: 'Отправить' }).click();
  const isSent = () => app.server.received.some(({ type }) => type === 'message');
  await vi.waitFor(() => expect(isSent()).toBe(true), { timeout: 120_000 });
  clearInterval(timer);
  // Showing its first picture takes a good part of that, whatever the size.
  const ratio = ((most - before) * MEGABYTE) / SIZE;
  report('memory that sending a video of 300 MB takes, beside its size', ratio, 'times', 0.7);
});
