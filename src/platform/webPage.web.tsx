import { useEffect, useEffectEvent, useRef } from 'react';

import type { WebPageProps } from './webPage.types';

/**
 * A frame can't be given a script, so the page has to bring what `script` would have done. Nor does
 * the browser say whether it loaded.
 */
export function WebPage({ url, onMessage }: WebPageProps) {
  const frame = useRef<HTMLIFrameElement>(null);

  const receive = useEffectEvent(({ source, origin, data }: MessageEvent<unknown>) => {
    const isOurs = source === frame.current?.contentWindow && origin === new URL(url).origin;
    if (isOurs && typeof data === 'string') onMessage(data);
  });
  useEffect(() => {
    const listener = (event: MessageEvent<unknown>) => receive(event);
    window.addEventListener('message', listener);
    return () => window.removeEventListener('message', listener);
  }, []);

  return <iframe ref={frame} src={url} style={{ flex: 1, border: 0 }} />;
}
