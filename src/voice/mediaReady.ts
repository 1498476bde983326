/** Whether the server has a recording ready to play, which may take it a while after the message. */
import { warnBg } from '@/lib/warnBg';
import { withTimeout } from '@/lib/withTimeout';
import { fileAddress } from '@/platform/files/fileAddress';
import { atLogout } from '@/store/sameSession';

const ANSWER_MS = 15_000;

const ready = new Set<string>();
const probes = new Map<string, Promise<boolean>>();

const isReadyResponse = (status: number, contentLength: string | null) => {
  if (status !== 200) return false;
  if (contentLength === null) return true;
  const length = Number(contentLength);
  return Number.isFinite(length) && length > 0;
};

const ask = async (url: string) => {
  try {
    const answer = fetch(fileAddress(url), { method: 'HEAD' });
    const { status, headers } = await withTimeout(answer, ANSWER_MS);
    return isReadyResponse(status, headers.get('Content-Length'));
  } catch (error) {
    warnBg('mediaReady.probe', error);
    return false;
  }
};

/** Never fails. Callers that ask at the same time share a request, and a yes is remembered. */
export const probeMediaReady = (url: string): Promise<boolean> => {
  if (ready.has(url)) return Promise.resolve(true);
  const running = probes.get(url);
  if (running) return running;
  const probe = ask(url).then((isReady) => {
    // Otherwise a logout has cleared it away.
    if (probes.get(url) === probe) {
      probes.delete(url);
      if (isReady) ready.add(url);
    }
    return isReady;
  });
  probes.set(url, probe);
  return probe;
};

export const clearMediaReadyCache = () => {
  ready.clear();
  probes.clear();
};
atLogout('mediaReady', clearMediaReadyCache);

/** The server may need two minutes; it is asked less and less often. */
const PAUSES_S = [1, 2, 4, 8, 15, 15, 15, 15, 15, 15, 15];

/** Tells whether the recording was ready in the end. Returns how to stop asking. */
export const awaitMediaReady = (url: string, onEnd: (isReady: boolean) => void) => {
  let isStopped = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const probe = async (failures = 0) => {
    const isReady = await probeMediaReady(url);
    if (isStopped) return;
    if (isReady || failures === PAUSES_S.length) return onEnd(isReady);
    timer = setTimeout(probe, PAUSES_S[failures] * 1000, failures + 1);
  };
  void probe();
  return () => {
    isStopped = true;
    clearTimeout(timer);
  };
};
