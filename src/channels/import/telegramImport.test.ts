/*
 * Checks what the import thunks make of the server's replies, with Messenger.emit answering from a
 * prepared list. The first table goes through starting, asking and stopping. The second takes
 * links as people type them, for a start whose answer was never heard, where the import's status
 * has to tell whether it took hold.
 */
import { Messenger } from '@/lib/messenger';
import { Unheard } from '@/lib/requestsUnderWay';
import { forgetMakings } from '@/store/making';
import { createStore } from '@/store/store';

import { getTelegramImportStatus, startTelegramImport, stopTelegramImport } from './telegramImport';

const { dispatch } = createStore();
const running = { tgChannel: 'news', phase: 'follow', stopped: false, imported: 12 };

// In 'unknown' the reply lacks its status flag: askForStatus then gives undefined, which
// getTelegramImportStatus turns into null, just like an absent import.
test.each<[string, () => Promise<unknown>, unknown, object | null]>([
  ['started', () => dispatch(startTelegramImport(5, 'x')), { status: true }, { ok: true }],
  [
    'refused',
    () => dispatch(startTelegramImport(5, 'x')),
    { status: false, errors: ['BAD_LINK'] },
    { ok: false, code: 'BAD_LINK' },
  ],
  ['refused without a code', () => dispatch(startTelegramImport(5, 'x')), {}, { ok: false }],
  [
    'unanswered',
    () => dispatch(startTelegramImport(5, 'x')),
    new Error('timeout'),
    { ok: false, code: 'NETWORK' },
  ],
  [
    'running',
    () => dispatch(getTelegramImportStatus(5)),
    { status: true, import: running },
    running,
  ],
  [
    'started, though the answer got lost',
    () => dispatch(startTelegramImport(5, 't.me/news')),
    [new Unheard('timeout'), { status: true, import: running }],
    { ok: true },
  ],
  ['absent', () => dispatch(getTelegramImportStatus(5)), { status: true }, null],
  ['unknown', () => dispatch(getTelegramImportStatus(5)), { import: running }, null],
  ['stopped', () => dispatch(stopTelegramImport(5)), { status: true }, { ok: true }],
  ['not stopped', () => dispatch(stopTelegramImport(5)), new Error('timeout'), { ok: false }],
])('an import %s', async (_, ask, reply, result) => {
  const emit = vi.spyOn(Messenger, 'emit');
  // Thanks to flat() a row may give one reply or several, used up in order. The start whose answer
  // got lost needs two, as a question for the status follows it.
  for (const answer of [reply].flat()) {
    if (answer instanceof Error) emit.mockRejectedValueOnce(answer);
    else emit.mockResolvedValueOnce(answer);
  }
  // toMatchObject doesn't take null as its pattern.
  if (result === null) expect(await ask()).toBeNull();
  else expect(await ask()).toMatchObject(result);
});

// Whole words are compared in lower case: 't.me/garden_daily' consists of t, me and garden_daily,
// so 'garden' isn't among them. An empty handle matches nothing.
test.each([
  ['garden', 'garden', true],
  ['@Garden', 'garden', true],
  ['t.me/garden/', 'Garden', true],
  ['https://t.me/s/garden?before=5', 'garden', true],
  ['t.me/garden/15', 'garden', true],
  ['t.me/garden_daily', 'garden', false],
  ['t.me/my_garden', 'garden', false],
  ['garden', 'garden_daily', false],
  ['t.me/garden', '', false],
])('whoever never heard of importing %s has it when %s runs: %s', async (link, tgChannel, ok) => {
  // Two rows send 'garden' for channel 5, under the same key; clearing keeps one from leaning on
  // the other.
  forgetMakings();
  vi.spyOn(Messenger, 'emit')
    .mockRejectedValueOnce(new Unheard('timeout'))
    .mockResolvedValueOnce({ status: true, import: { ...running, tgChannel } });
  expect(await dispatch(startTelegramImport(5, link))).toMatchObject({ ok });
});
