// @vitest-environment jsdom
import { cacheStorage } from '@/lib/storage';

import { isSilentCallLine, shouldShowInAppBanner } from './rules';
import { loadSoundEnabled, saveSoundEnabled } from './soundSetting';

// One circumstance that is true is enough to hold the banner back; missing and false ones don't
// count.
test('a banner shows unless something speaks against it', () => {
  expect(shouldShowInAppBanner({})).toBe(true);
  expect(shouldShowInAppBanner({ isOwn: false, muted: false, inCall: false })).toBe(true);
  for (const reason of ['isOwn', 'muted', 'isFocused', 'inCall', 'silentCallLine']) {
    expect(shouldShowInAppBanner({ [reason]: true })).toBe(false);
  }
});

// The first call in the list decides: one without an outcome isn't silent, even with a completed
// one after it. Entries that are no records are skipped, and what is no list counts as empty.
test.each([
  [[{ type: 'image' }, { type: 'call', outcome: 'completed' }], true],
  [[{ type: 'call', outcome: 'declined' }], true],
  [[{ type: 'call', outcome: 'missed' }], false],
  [[{ type: 'call', outcome: 'busy' }], false],
  [[{ type: 'call' }, { type: 'call', outcome: 'completed' }], false],
  [[null, 5], false],
  ['call', false],
  [undefined, false],
])('a message with %j is a call line to pass over: %s', (attachments, isSilent) => {
  expect(isSilentCallLine(attachments)).toBe(isSilent);
});

// The steps share one storage, so their order matters: the first needs it without a stored value.
test('the sound is on until the user turns it off', async () => {
  expect(await loadSoundEnabled()).toBe(true);
  await saveSoundEnabled(false);
  expect(await loadSoundEnabled()).toBe(false);
  // Neither missing nor '1', so it reads as off.
  await cacheStorage.set('notifySound', 'yes');
  expect(await loadSoundEnabled()).toBe(false);
});
