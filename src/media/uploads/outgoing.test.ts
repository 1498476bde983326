/*
 * Checks what a list of uploads turns into: the media of a request, the attachments of a pending
 * message, and the verdict on whether a draft or an edit can go. The uploads are plain objects
 * built by `item`, with no store or server behind them.
 */
import { uploadsToMedia, uploadsToPendingAttachments, wireDims } from './outgoing';
import { draftSendState, editMediaReady } from './rules';
import type { UploadItem } from './types';

/**
 * Finished by default, but without any result: a test adds the url or id that it needs.
 */
const item = (kind: UploadItem['kind'], fields: Partial<UploadItem> = {}): UploadItem => ({
  clientKey: kind,
  kind,
  localUri: `file:///${kind}`,
  status: 'done',
  progress: 1,
  ...fields,
});

// Rounding comes before the range check: 16384.4 becomes 16384 and fits, 16384.5 becomes 16385 and
// doesn't, 0.4 becomes 0. One bad side discards both.
test.each([
  [100.5, 50.4, { width: 101, height: 50 }],
  [16384.4, 1, { width: 16384, height: 1 }],
  [16384.5, 1, undefined],
  [0.4, 100, undefined],
  [100, undefined, undefined],
  [Infinity, 100, undefined],
])('a size of %s by %s', (width, height, expected) => {
  expect(wireDims(width, height)).toEqual(expected);
});

const size = { width: 10, height: 20 };
const finished = [
  item('image', { url: 'https://1.jpg', ...size }),
  item('video', { videoId: 5, ...size, posterPublicId: 'p', posterUri: 'file:///poster' }),
  item('audio', { publicId: 'a', durationMs: 900, waveform: [1, 2] }),
  item('videoNote', { publicId: 'n', durationMs: 800, dimension: 400, posterPublicId: 'q' }),
];

test('finished uploads go out with just what their kind has', () => {
  const media = uploadsToMedia(finished);
  expect(media).toEqual([
    { type: 'image', url: 'https://1.jpg', ...size },
    { type: 'video', videoId: 5, ...size, posterPublicId: 'p' },
    { type: 'audio', publicId: 'a', durationMs: 900, waveform: [1, 2] },
    { type: 'videoNote', publicId: 'n', durationMs: 800, dimension: 400, posterPublicId: 'q' },
  ]);
  // The optional fields are gone and the duration is 0, which still counts as known.
  const bare = finished.map(({ kind, url, videoId, publicId }) =>
    item(kind, { url, videoId, publicId, durationMs: 0 }),
  );
  // Compares key names because `toEqual` overlooks keys that hold undefined, and such keys mustn't
  // appear here.
  expect(uploadsToMedia(bare).map((sent) => Object.keys(sent))).toEqual([
    ['type', 'url'],
    ['type', 'videoId'],
    ['type', 'publicId', 'durationMs'],
    ['type', 'publicId', 'durationMs'],
  ]);
});

// The first has its url but isn't done; the others are done but lack an id, a url or a duration.
test('unfinished uploads and those without their result stay behind', () => {
  const items = [
    item('image', { url: 'https://1.jpg', status: 'uploading' }),
    item('image'),
    item('video'),
    item('audio', { publicId: 'a' }),
    item('videoNote', { durationMs: 5 }),
  ];
  expect(uploadsToMedia(items)).toEqual([]);
});

test('a pending message shows the files of this device', () => {
  // Only the image uses its uploaded url. Audio and video note play from the local file although
  // they have a `publicId`.
  expect(uploadsToPendingAttachments(finished)).toEqual([
    { type: 'image', url: 'https://1.jpg', localUri: 'file:///image', ...size },
    {
      type: 'video',
      url: null,
      localUri: 'file:///video',
      localPosterUri: 'file:///poster',
      id: 5,
      ...size,
    },
    { type: 'audio', url: 'file:///audio', durationMs: 900, waveform: [1, 2] },
    { type: 'videoNote', url: 'file:///videoNote', durationMs: 800, dimension: 400 },
  ]);
  // Without a duration a pending audio shows 0, while `uploadsToMedia` would leave it out.
  expect(uploadsToPendingAttachments([item('image'), item('video'), item('audio')])).toEqual([
    { type: 'image', url: 'file:///image', localUri: 'file:///image' },
    { type: 'video', url: null, localUri: 'file:///video' },
    { type: 'audio', url: 'file:///audio', durationMs: 0 },
  ]);
});

// Columns: statuses, the state of a draft, readiness of an edit. A queued item doesn't block a
// draft but does hold up an edit; an empty list is nothing to send, yet leaves an edit ready.
test.each([
  [[], { canSendMedia: false, blocking: false, done: 0 }, true],
  [['done', 'queued'], { canSendMedia: true, blocking: false, done: 1 }, false],
  [['done', 'failed'], { canSendMedia: false, blocking: true, done: 1 }, false],
  [['done'], { canSendMedia: true, blocking: false, done: 1 }, true],
] as const)('with uploads %j', (statuses, sending, isEditReady) => {
  const items = statuses.map((status) => item('image', { status }));
  expect(draftSendState(items)).toEqual(sending);
  expect(editMediaReady(items)).toBe(isEditReady);
});
