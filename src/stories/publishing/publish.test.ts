// @vitest-environment jsdom
import type { StoryMediaParam } from './storyMedia';
import { drawPhoto } from '../../../server/pictures';
import { startServer, type LocalServer } from '../../../server/start';
import { publishStory } from '../../../server/world/stories';
import { MP4 } from '../../../test/browserParts';
import { startClient } from '../../../test/client';
import type { StoryAudience } from '../types';

const [ANNA, ILYA] = [1, 2];
const PNG = new Uint8Array(drawPhoto('tent', 40, 30));

/**
 * The modules are imported when `load` is called and not when the tests are read, so the client
 * decides on the moment.
 */
const load = async () => ({
  ...(await import('./publish')),
  ...(await import('@/platform/files/blobFiles')),
  ...(await import('@/session/connect')),
  ...(await import('@/session/logout')),
});

let server: LocalServer;
let anna: Awaited<ReturnType<typeof startClient<Awaited<ReturnType<typeof load>>>>>;

beforeEach(async () => {
  server = await startServer({ quiet: true });
  anna = await startClient(server, load);
  await anna.openAs(ANNA);
});
afterEach(async () => {
  anna.close();
  await server.close();
  // Checked after each test, so a complaint from the server fails even a test whose own
  // expectations held.
  expect(server.complaints).toEqual([]);
});

/**
 * Keeps the bytes as a blob in the client and describes them like a picked file. Tests of a second
 * try call this once and send the same object twice.
 */
const media = (kind: StoryMediaParam['kind'], bytes: BlobPart): StoryMediaParam => {
  const uri = anna.api.keepBlob(new Blob([bytes]));
  const mime = kind === 'image' ? 'image/png' : 'video/mp4';
  return { kind, asset: { uri, kind, mime, name: 'a' } };
};
const publish = (
  of: StoryMediaParam,
  caption = '',
  onProgress = (_: number) => {},
  audience: StoryAudience = 'contacts',
) => anna.dispatch(anna.api.publish({ media: of, caption, audience }, onProgress));
/**
 * The payloads of publish requests as the server received them, including those whose answer was
 * then dropped.
 */
const published = () =>
  server.received.filter(({ type }) => type === 'publishStory').map(({ payload }) => payload);

test('a photo and a video go out with what was written, blanks aside', async () => {
  const seen: number[] = [];
  expect(await publish(media('image', PNG), ' Палатка ', (part) => seen.push(part))).toBe(
    'published',
  );
  // Progress is a fraction that ends at 1, not a percentage.
  expect(seen.at(-1)).toBe(1);
  expect(await publish(media('video', MP4), '  ')).toBe('published');
  const [photo, video] = published() as Record<string, unknown>[];
  expect(photo).toMatchObject({
    text: 'Палатка',
    media: [{ type: 'image' }],
    audience: 'contacts',
  });
  expect(video).toMatchObject({ media: [{ type: 'video' }] });
  // A caption of nothing but blanks leaves the field out instead of sending an empty text.
  expect(video).not.toHaveProperty('text');
});

/**
 * Drops the next answer to a publish request and cuts the connection 300 ms later, so the client
 * can't tell from the request whether the story is out. It has to be called shortly before
 * publishing.
 */
const loseAnswer = () => {
  server.faults.dropAnswers('publishStory', 1);
  setTimeout(() => server.faults.cut(), 300);
};

// The third value counts publish requests over both tries. With the audience unchanged, the first
// request is enough and the new words still reach the story; for another audience a second request
// goes out, and only one story is left undeleted.
test.each([
  ['Два и ещё', 'contacts', 1, 'image', PNG],
  ['Два', 'everyone', 2, 'video', MP4],
] as const)(
  'a lost story that is sent anew as “%s” for %s is out once',
  async (text, audience, sent, kind, bytes) => {
    const wall = server.world.openWall(ANNA);
    // Only messages after this index are compared, so whatever the wall held before doesn't
    // matter.
    const before = wall.chat.messages.length;
    // Nobody can say yet whether it is out: the next try looks first.
    server.faults.answerNext('getUserWall', { status: false, retryable: true });
    loseAnswer();
    const picked = media(kind, bytes);
    expect(await publish(picked, 'Два')).toMatchObject({ title: 'Не удалось опубликовать' });
    expect(await publish(picked, text, undefined, audience)).toBe('published');
    expect(published()).toHaveLength(sent);
    const stories = wall.chat.messages.slice(before).filter(({ deletedAt }) => !deletedAt);
    expect(stories).toMatchObject([{ text }]);
    expect(wall.audiences.get(stories[0].id)).toBe(audience);
  },
);

test('a story that never arrived is not taken for one from another device', async () => {
  const attachments = [{ type: 'image', url: '/from/the/tablet.png' } as const];
  const another = { from: ANNA, text: '', attachments, audience: 'contacts' } as const;
  // This ready answer stands in for the real handling, so no story is made, and `loseAnswer` then
  // keeps even the answer from the client.
  server.faults.answerNext('publishStory', { status: true });
  loseAnswer();
  const photo = media('image', PNG);
  const lost = publish(photo);
  // The other story must appear only after the request has reached the server, while the client is
  // still unsure about its own.
  await vi.waitFor(() => expect(published()).toHaveLength(1));
  // Written straight into the server's world with the same author, empty text and audience as the
  // lost one; only the picture differs.
  const { id } = publishStory(server.world, another);
  expect(await lost).toMatchObject({ title: 'Не удалось опубликовать' });
  // For other eyes, and with other words.
  expect(await publish(photo, 'Палатка', undefined, 'everyone')).toBe('published');
  // The other device's story keeps its empty text, so the new caption wasn't written into it.
  expect(server.world.messages.get(id)).toMatchObject({ text: '' });
  expect(server.world.openWall(ANNA).chat.messages.at(-1)).toMatchObject({ text: 'Палатка' });
});

test('a server that shows no wall lets its owner publish all the same, if need be again', async () => {
  const refusal = { status: false, errors: ['E_1042'] };
  // Refusals wait in the queue for the lookups that the two tries make.
  for (let i = 0; i < 5; i++) server.faults.answerNext('getUserWall', refusal);
  server.faults.answerNext('publishStory', { status: true });
  loseAnswer();
  const photo = media('image', PNG);
  expect(await publish(photo)).toMatchObject({ title: 'Не удалось опубликовать' });
  expect(await publish(photo)).toBe('published');
});

test('a story whose answer got lost is out; one that never arrived can be sent again', async () => {
  // No fault is set for `getUserWall` here, and a single try is enough to report the story as
  // published.
  loseAnswer();
  expect(await publish(media('image', PNG), 'Раз')).toBe('published');
  server.faults.refuseNext('publishStory', ['BAD_PARAMS']);
  // The same photo fails first at the publish request and then at the upload, each with its own
  // title. The second failure shows that a new try uploads again, and the third try that neither
  // failure spoils the file.
  const photo = media('image', PNG);
  expect(await publish(photo)).toMatchObject({ title: 'Не удалось опубликовать' });
  server.faults.refuseNextPhoto();
  expect(await publish(photo)).toMatchObject({ title: 'Не удалось загрузить' });
  expect(await publish(photo)).toBe('published');
});

test.each(['image', 'video'] as const)('no %s outlives a logout', async (kind) => {
  // The spy still calls the real method; it only tells when the upload has begun.
  const sending = vi.spyOn(XMLHttpRequest.prototype, 'open');
  server.faults.delayUploads(60_000);
  const result = publish(media(kind, kind === 'image' ? PNG : MP4));
  // For an image, the logout waits until the upload request has been opened; for a video it
  // follows at once.
  if (kind === 'image') await vi.waitFor(() => expect(sending).toHaveBeenCalled());
  await anna.dispatch(anna.api.logout());
  // Another user signs in before uploads speed up again, so a story that slipped through would go
  // out under the wrong account.
  await anna.dispatch(anna.api.applyToken(server.tokenFor(ILYA)));
  server.faults.delayUploads(0);
  expect(await result).toBe('dropped');
  expect(published()).toEqual([]);
});
