import type { ServerResponse } from 'node:http';

import type { Backend } from '../backend';
import { Malformed } from '../check';
import { linkedPages } from '../content/linkPreviews';
import { photoAddress } from '../media';
import { sendDone } from './answer';

const PICTURE = { width: 1200, height: 630 };

/** Knows the pages that the conversations link to; this server never visits the real ones. */
export const answerUnfurl = (
  backend: Backend,
  response: ServerResponse,
  query: URLSearchParams,
) => {
  const address = query.get('url') ?? '';
  if (!/^https?:\/\//i.test(address)) throw new Malformed('url is not a web address');
  const page = linkedPages[address.split(/[?#]/)[0]];
  if (!page) return sendDone(backend, response, { ok: false });
  const { photo, ...texts } = page;
  const image = photo && photoAddress({ name: photo, ...PICTURE });
  return sendDone(backend, response, { ok: true, preview: { ...texts, image } });
};
