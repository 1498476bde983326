// A browser that nobody looks into. For Playwright a page notes where each error came from, even one that is
// caught at once, and reads its whole script a second time for that.
import { execFileSync, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';

import { WebSocket } from 'ws';

import { PHONE } from '../browser/browser';

type Fields = Record<string, unknown>;

interface Visit {
  script: string;
  slowdown: number;
  /** How long the page stays open then, and writes what it keeps for the next visit. */
  restMs: number;
}

/** Speaks the browser's own protocol, of which a measurement needs little. */
const connect = async (address: string) => {
  const socket = new WebSocket(address);
  await once(socket, 'open');
  const waiting = new Map<number, (result: never) => void>();
  socket.on('message', (data) => {
    const { id, result } = JSON.parse(String(data));
    waiting.get(id)?.(result as never);
    waiting.delete(id);
  });
  let last = 0;
  return <Result>(method: string, params: Fields = {}, sessionId?: string) =>
    new Promise<Result>((resolve) => {
      waiting.set(++last, resolve);
      socket.send(JSON.stringify({ id: last, method, params, sessionId }));
    });
};

/** It keeps what it has loaded, and compiled scripts after a few visits. */
export const launchPlainBrowser = async () => {
  const profile = mkdtempSync(join(tmpdir(), 'plain-browser-'));
  const program = execFileSync('script/chromium', { encoding: 'utf8' }).trim();
  const child = spawn(
    program,
    [
      ...['--headless=new', '--no-sandbox', '--no-first-run', '--disable-background-networking'],
      ...['--remote-debugging-port=0', `--user-data-dir=${profile}`],
      `--window-size=${PHONE.width},${PHONE.height}`,
    ],
    { stdio: ['ignore', 'ignore', 'pipe'] },
  );
  let said = '';
  for await (const chunk of child.stderr) {
    said += chunk;
    if (/ws:\/\/\S+\n/.test(said)) break;
  }
  const send = await connect(/ws:\/\/\S+/.exec(said)![0]);

  return {
    /** Opens the address in a tab of its own, and returns what `script` promises in `window.result`. */
    async visit(url: string, { script, slowdown, restMs }: Visit) {
      const { targetId } = await send<{ targetId: string }>('Target.createTarget', {
        url: 'about:blank',
      });
      const { sessionId } = await send<{ sessionId: string }>('Target.attachToTarget', {
        targetId,
        flatten: true,
      });
      await send('Page.enable', {}, sessionId);
      await send('Page.addScriptToEvaluateOnNewDocument', { source: script }, sessionId);
      await send('Emulation.setCPUThrottlingRate', { rate: slowdown }, sessionId);
      await send('Page.navigate', { url }, sessionId);
      // Asking again and again would slow the page down.
      const { result } = await send<{ result: { value: unknown } }>(
        'Runtime.evaluate',
        { expression: 'window.result', awaitPromise: true },
        sessionId,
      );
      await send('Emulation.setCPUThrottlingRate', { rate: 1 }, sessionId);
      await sleep(restMs);
      await send('Target.closeTarget', { targetId });
      return result.value;
    },
    async close() {
      void send('Browser.close');
      await once(child, 'exit');
      // Its helpers may still write for a moment.
      rmSync(profile, { recursive: true, force: true, maxRetries: 10 });
    },
  };
};
