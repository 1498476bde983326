/** Whether the server has a recording ready to play, which may take it a while after the message. */
import { warnBg } from '@/lib/warnBg';
import { fileAddress } from '@/platform/fileAddress';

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
    const { status, headers } = await fetch(fileAddress(url), { method: 'HEAD' });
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
