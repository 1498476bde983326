// @vitest-environment jsdom
import { captionOf, titleOf } from './DeviceRow';

const session = {
  uuid: 'a',
  platform: 'android',
  version: '1.2.0',
  current: false,
  lastSeen: Date.now(),
  ip: '10.0.0.1',
};

// A plain object would find an inherited member under `constructor`; the `Map` behind `titleOf`
// doesn't, so the general label appears. Empty versions and addresses must leave no separator
// behind.
test.each([
  [{ current: true }, 'Android · 1.2.0  (это устройство)', 'активно сейчас · 10.0.0.1'],
  [{ platform: 'ios', version: '' }, 'iPhone', 'был(а) в сети только что · 10.0.0.1'],
  [{ platform: 'constructor', ip: '' }, 'Устройство · 1.2.0', 'был(а) в сети только что'],
])('%o reads "%s" and "%s"', (facts, title, caption) => {
  expect(titleOf({ ...session, ...facts })).toBe(title);
  expect(captionOf({ ...session, ...facts })).toBe(caption);
});
