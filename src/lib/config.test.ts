/*
 * Checks how buildConfig lays a manifest's values over the defaults derived from the local
 * server's address. Expectations name just the settings they are about, since toMatchObject
 * ignores the others.
 */
import { buildConfig } from './config';

const ORIGIN = 'http://here:8080';
const withExtra = (extra: Record<string, unknown>) => buildConfig({ extra }, ORIGIN);

test('without a manifest everything points at the local server', () => {
  expect(buildConfig({}, ORIGIN)).toMatchObject({
    socketUrl: ORIGIN,
    clientLogUrl: `${ORIGIN}/api/clientLog`,
    webBaseUrl: `${ORIGIN}/chat`,
    apiBaseUrl: ORIGIN,
    clientVersion: '1.0.0',
    mediaLayout: { minWidth: 180, debugOverlay: false },
  });
});

// Zero shows the two rules apart: a count of 0 is replaced by 10, as top-level values must be
// truthy, but a minHeight of 0 stays, as layout values need only be finite numbers. Naming a
// server also empties apiBaseUrl, while an address given by itself wins over the derived one.
test.each([
  [{ maxMediaPerMessage: 0 }, { maxMediaPerMessage: 10 }],
  [{ maxMediaPerMessage: 4 }, { maxMediaPerMessage: 4 }],
  [
    { socketUrl: 'https://x' },
    {
      clientLogUrl: 'https://x/api/clientLog',
      pushRegisterUrl: 'https://x/api/push/register',
      shortLinkBaseUrl: 'https://x',
      apiBaseUrl: '',
    },
  ],
  [{ socketUrl: 'https://x', clientLogUrl: 'https://log' }, { clientLogUrl: 'https://log' }],
  [{ socketNamespace: '/other' }, { socketNamespace: '/messenger' }],
  [{ smartCaptchaTestMode: 'true' }, { smartCaptchaTestMode: false }],
  [
    { mediaLayout: { minWidth: '200', minHeight: 0 } },
    { mediaLayout: { minWidth: 180, minHeight: 0 } },
  ],
  [{ mediaLayout: { minWidth: Infinity } }, { mediaLayout: { minWidth: 180 } }],
])('the manifest values %j give %j', (extra, expected) => {
  expect(withExtra(extra)).toMatchObject(expected);
});
