/*
 * Checks the verdict that summarizeRingEnvironment draws from the permission and the list of
 * channels. Each row changes one thing in a setup that rings.
 */
import { INCOMING_CHANNEL_PREFIX } from '@/platform/calls/callScreen';
import { IMPORTANCE_HIGH, IMPORTANCE_NONE } from '@/platform/push/notifications';

import { summarizeRingEnvironment } from './ringEnvironment';

const channel = { id: `${INCOMING_CHANNEL_PREFIX}_default`, importance: IMPORTANCE_HIGH, sound: 1 };
const messages = { id: 'messages', importance: IMPORTANCE_NONE, sound: null };

// Only values from "none" up to just below "high" count as quiet, so the rows with IMPORTANCE_NONE
// - 1 and -1000 are still 'ok'.
test.each([
  [{ granted: false }, 'denied'],
  [{ channels: [messages] }, 'no-channel'],
  [{ channels: [{ ...channel, importance: IMPORTANCE_HIGH - 1 }] }, 'low-importance'],
  [{ channels: [{ ...channel, importance: IMPORTANCE_NONE }] }, 'low-importance'],
  [{ channels: [{ ...channel, importance: IMPORTANCE_NONE - 1 }] }, 'ok'],
  [{ appImportance: 3 }, 'low-importance'],
  [{ appImportance: -1000 }, 'ok'],
  [{ channels: [{ ...channel, sound: null }] }, 'no-sound'],
  [{ appImportance: null }, 'ok'],
])('with %j the phone rings: %s', (change, verdict) => {
  // The muted messages channel stands first, so a lookup by position instead of by prefix would
  // fail the 'ok' rows.
  const channels = [messages, channel];
  const summary = summarizeRingEnvironment({
    granted: true,
    appImportance: 4,
    channels,
    ...change,
  });
  expect(summary.verdict).toBe(verdict);
});
