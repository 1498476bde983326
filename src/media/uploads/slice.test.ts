/*
 * Drives the reducer directly, without a store. Each test begins from `start`, two queued items
 * under one key, and `run` applies a row of actions to it. Sharing `start` works because the
 * reducer returns a new state and leaves the old one as it was.
 */
import { uploadsActions as actions, uploadsReducer, type UploadsState } from './slice';
import type { UploadItem } from './types';

const KEY = 'user:7';

const queued = (clientKey: string, fields: Partial<UploadItem> = {}): UploadItem => ({
  clientKey,
  kind: 'videoNote',
  localUri: `file:///${clientKey}`,
  status: 'queued',
  progress: 0,
  dimension: 400,
  ...fields,
});

const of = (clientKey: string) => ({ chatKey: KEY, clientKey });
const start = uploadsReducer(
  undefined,
  actions.addItems({ chatKey: KEY, items: [queued('a'), queued('b')] }),
);
const run = (...steps: Parameters<typeof uploadsReducer>[1][]) =>
  steps.reduce<UploadsState>(uploadsReducer, start);

test('an upload goes through failure and retry to its result', () => {
  // The progress of 0.9 comes while the item is queued and 0.6 after it failed, so both are
  // ignored and 0.5 remains.
  const failed = run(
    actions.setProgress({ ...of('a'), progress: 0.9 }),
    actions.setUploading(of('a')),
    actions.setProgress({ ...of('a'), progress: 0.5 }),
    actions.setFailed({ ...of('a'), error: 'Не удалось загрузить' }),
    actions.setProgress({ ...of('a'), progress: 0.6 }),
  );
  expect(failed.byChat[KEY]?.[0]).toMatchObject({ status: 'failed', progress: 0.5 });
  const retried = uploadsReducer(failed, actions.retryItem(of('a')));
  // A retry clears the progress and the error, which brings the item back to how it was added.
  expect(retried.byChat[KEY]).toEqual(start.byChat[KEY]);
  // The result names no `dimension`, so the 400 from before must survive.
  const done = uploadsReducer(retried, actions.setDone({ ...of('a'), publicId: 'p' }));
  expect(done.byChat[KEY]?.[0]).toMatchObject({
    status: 'done',
    progress: 1,
    publicId: 'p',
    dimension: 400,
  });
  // The neighbour isn't even copied.
  expect(done.byChat[KEY]?.[1]).toBe(start.byChat[KEY]?.[1]);
});

test('items leave with their message, by themselves, or with their chat', () => {
  const committed = run(actions.commitToMessage({ chatKey: KEY, clientKeys: ['b'], localId: 'm' }));
  const sent = uploadsReducer(committed, actions.dropCommitted({ chatKey: KEY, localId: 'm' }));
  expect(sent.byChat[KEY]).toEqual([queued('a')]);
  // With its last item gone the key goes too, instead of leaving an empty list.
  expect(uploadsReducer(sent, actions.removeItem(of('a'))).byChat).toEqual({});
  expect(run(actions.clearChat(KEY)).byChat).toEqual({});
});

test('news about a removed item changes nothing', () => {
  // An action that finds no item returns the very same state, so subscribers see no change.
  expect(run(actions.setDone(of('gone')), actions.removeItem(of('gone')))).toBe(start);
  expect(run(actions.setUploading({ chatKey: 'user:8', clientKey: 'a' }))).toBe(start);
});
