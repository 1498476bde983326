/*
 * Sends photos, videos, voice and notes to a local server over HTTP and checks over the socket
 * what becomes of them in messages. A photo for a message takes one multipart request. Other files
 * take three steps: ask for a signed address, PUT the bytes there, then announce the file and get
 * an id. The helpers do these steps together or singly, so that a test can spoil just one. A test
 * that provokes complaints must take them out with `complaints`, since serveTests fails a test
 * that leaves some behind.
 */
import { readFileSync } from 'node:fs';

import type { Attachment } from '@/messages/types';

import type { Content } from './content/types';
import { drawPhoto } from './pictures';
import { serveTests } from './testServer';
import { aMoment } from '../test/aMoment';
import { MP4 } from '../test/browserParts';

const [ANNA, ILYA] = [1, 2];
const content: Content = {
  people: [ANNA, ILYA].map((id) => ({ id, name: `Гость ${id}`, seenMinutesAgo: 5 })),
  groups: [],
  channels: [],
  bots: [],
  conversations: [],
};
/**
 * The server is set before each test and undefined until then, so helpers read `context.server`
 * when they are called; taking it out here would keep the undefined value.
 */
const context = serveTests(content);

const MOVING = MP4.toString();
const photo = drawPhoto('tent', 40, 30);
const PHOTO_QUERY = 'mutation { uploadPhoto { id, photo_original } }';

const headersOf = (userId: number) => ({
  Accept: 'application/json',
  Authorization: `Bearer ${context.server.tokenFor(userId)}`,
});

/**
 * The defaults make a request that is accepted; the refusal tests below spoil one argument at a
 * time.
 */
const postPhoto = (userId: number, bytes = photo, type = 'image/png', query = PHOTO_QUERY) => {
  const body = new FormData();
  body.append('query', query);
  body.append('photo', new Blob([new Uint8Array(bytes)], { type }), 'photo');
  const url = `${context.server.url}/dorar/main/v1`;
  // No content type is set by hand: fetch derives it from the form, together with the boundary
  // that separates the parts.
  return fetch(url, { method: 'POST', headers: headersOf(userId), body });
};

const uploadPhoto = async (userId: number): Promise<string> =>
  (await (await postPhoto(userId)).json()).data.uploadPhoto.photo_original;

const askVideo = async (userId: number, query: string) => {
  const headers = { ...headersOf(userId), 'Content-Type': 'application/json' };
  const body = JSON.stringify({ query });
  const url = `${context.server.url}/dorar/video/v1`;
  const answer = await fetch(url, { method: 'POST', headers, body });
  // A refusal gives back the bare status, so that tests can compare it with a number such as 400.
  return answer.ok ? (await answer.json()).data : answer.status;
};

/** Sends a file through all three steps and gives back its id. */
const upload = async (userId: number, type: string, bytes: string): Promise<string | number> => {
  // Bytes that begin with "note" stand for a video note, which goes the way of audio although its
  // type is video/mp4. Posters go that way too.
  const isVideo = type.startsWith('video/') && !bytes.startsWith('note');
  const address = isVideo ? 'getUrlToUpload' : 'getUrlToUploadAudio';
  const signedUrl: string = (await askVideo(userId, `query { ${address} }`))[address];
  expect((await fetch(signedUrl, { method: 'PUT', body: bytes })).status).toBe(200);
  const start = `signedUrl: ${JSON.stringify(signedUrl)}, `;
  const end = `size: ${bytes.length}, type: "${type}", userId: ${userId}) }`;
  // The name holds escaped quotes, so the server has to read string literals properly and not stop
  // at the first quote.
  const query = isVideo
    ? `mutation { videoUploaded(${start}name: "a \\"b\\".mp4", lastModified: ${Date.now()}, ${end}`
    : `mutation { audioUploaded(${start}durationMs: 1, ${end}`;
  // Only for uploads that succeed: after a refusal `data` is a number, both fields are undefined
  // and JSON.parse throws.
  const data = await askVideo(userId, query);
  const { videoId, public_id: publicId } = JSON.parse(data.videoUploaded ?? data.audioUploaded);
  return videoId ?? publicId;
};

const letter = (media: object[]) => ({
  message: { to: ILYA, text: '', localId: crypto.randomUUID(), media },
});

const read = async (address: string) => {
  const answer = await fetch(context.server.url + address);
  return [answer.status, answer.headers.get('content-type'), await answer.text()];
};

test('every kind of upload reaches the others, with its file behind it', async () => {
  const [anna, ilya] = await Promise.all([ANNA, ILYA].map(context.connect));
  const url = await uploadPhoto(ANNA);
  const posterPublicId = await upload(ANNA, 'image/jpeg', 'poster');
  const videoId = await upload(ANNA, 'video/quicktime', MOVING);
  const voice = await upload(ANNA, 'audio/mp4', 'spoken');
  const note = await upload(ANNA, 'video/mp4', 'note');
  // The order matters, as the attachments are taken apart by position further down.
  const media = [
    { type: 'image', url },
    { type: 'video', videoId, width: 4, height: 3, posterPublicId },
    { type: 'audio', publicId: voice, durationMs: 900.5, waveform: [1, 31] },
    { type: 'videoNote', publicId: note, durationMs: 800, dimension: 400, posterPublicId },
  ];
  expect(await anna.ask('message', letter(media))).toMatchObject({ status: true });

  const { message } = (await ilya.next<{ message: { attachments: Attachment[] } }>('message')).data;
  const [image, video, audio, videoNote] = message.attachments;
  // The sender gave no size; 40 by 30 is what the server found in the drawn photo.
  expect(image).toEqual({ type: 'image', url, width: 40, height: 30 });
  const imageUrl = expect.stringMatching(/^\/media\/upload\/.+\.jpg$/);
  // The address stays null until the video can be played, which a later event tells.
  expect(video).toEqual({ type: 'video', id: videoId, url: null, width: 4, height: 3, imageUrl });
  expect(audio).toMatchObject({ durationMs: 900.5, waveform: [1, 31] });
  expect(videoNote).toMatchObject({ durationMs: 800, dimension: 400, posterUrl: imageUrl });

  // The sender needs this event as much as the recipient, so both are awaited.
  const [ready] = await Promise.all(
    [anna, ilya].map((client) =>
      client.next<{ attachments: Attachment[] }>('messageAttachmentHappened'),
    ),
  );
  const [, playable] = ready.data.attachments as { url: string }[];
  expect(playable).toEqual({ ...video, url: expect.any(String) });
  expect(await read(playable.url)).toEqual([200, 'video/quicktime', MOVING]);
  expect(await read((audio as { url: string }).url)).toEqual([200, 'audio/mp4', 'spoken']);
  expect(await read((videoNote as { url: string }).url)).toEqual([200, 'video/mp4', 'note']);
});

/** What the server complained about since the last look. */
const complaints = () => context.server.complaints.splice(0).join('\n');

test("nobody sends another's upload, one of another kind, or one that never was", async () => {
  const anna = await context.connect(ANNA);
  const foreign = await uploadPhoto(ILYA);
  const foreignVideo = await upload(ILYA, 'video/mp4', MOVING);
  const note = await upload(ANNA, 'video/mp4', 'note');
  // Two belong to Ilya and two were never uploaded. The fifth passes a video/mp4 file off as
  // audio, and the last one's own file is fine but its poster is no JPEG.
  const refused = [
    { type: 'image', url: foreign },
    { type: 'image', url: 'https://example.org/1.jpg' },
    { type: 'video', videoId: foreignVideo },
    { type: 'video', videoId: 1 },
    { type: 'audio', publicId: note, durationMs: 1 },
    { type: 'videoNote', publicId: note, durationMs: 1, posterPublicId: note },
  ];
  const scheduleDate = Math.ceil(Date.now() / 1000) + 600;
  for (const media of refused) {
    // A scheduled message must be refused when it is sent, not when it falls due ten minutes
    // later.
    for (const more of [{}, { scheduleDate }]) {
      const reply = await anna.ask('message', { ...letter([media]), ...more });
      expect(reply, JSON.stringify(media)).toMatchObject({ status: false });
      // Taking the complaints out in each round keeps an earlier one from satisfying a later
      // check.
      expect(complaints()).toContain('never uploaded');
    }
  }
  expect(context.server.world.messages.size).toBe(0);
});

const sign = async () => (await askVideo(ANNA, 'query { getUrlToUpload }')).getUrlToUpload;

/**
 * The size is a parameter so that a test can claim a wrong one.
 */
const announce = (signedUrl: string, userId: number, size: number) =>
  askVideo(
    userId,
    `mutation { videoUploaded(signedUrl: "${signedUrl}", name: "a", lastModified: ${Date.now()}, size: ${size}, type: "video/mp4", userId: ${userId}) }`,
  );

test('a signed address takes one file, from anybody who has it, for a while', async () => {
  const put = async (address: string, headers = {}) =>
    (await fetch(address, { method: 'PUT', body: MOVING, headers })).status;
  const address = await sign();
  // A signed address wants no token. The refusal doesn't use the address up, as the next attempt
  // with it succeeds.
  expect(await put(address, headersOf(ANNA))).toBe(400);
  expect(complaints()).toContain('Authorization');
  expect([await put(address), await put(address)]).toEqual([200, 403]);
  expect(await put(`${address}x`)).toBe(403);

  const late = await sign();
  // An hour is well beyond the ten minutes that an address lives. Only Date is faked, so the
  // timers that the network relies on keep running.
  vi.useFakeTimers({ now: Date.now() + 3600_000, toFake: ['Date'] });
  expect(await put(late)).toBe(403);
  // With the true clock back, `late` is refused below for having no file, not for its age.
  vi.useRealTimers();

  expect(await announce(address, ILYA, 8)).toBe(400);
  expect(await announce(address, ANNA, 7)).toBe(400);
  expect(await announce(late, ANNA, 8)).toBe(400);
  // A dot matches no line break, so this also checks that there are three complaints in the order
  // of the calls.
  expect(complaints()).toMatch(/another's.*\n.*size.*\n.*no file/);
  const first = await announce(address, ANNA, 8);
  // A repeated announcement gets the first answer again, even with a size that would otherwise be
  // refused.
  expect(await announce(address, ANNA, 0)).toEqual(first);
});

// The requests are wrapped in functions because the table is built before any server has started.
test.each<[string, number, () => Promise<Response>]>([
  ['in another format', 400, () => postPhoto(ANNA, photo, 'image/heic')],
  ['with another query', 400, () => postPhoto(ANNA, photo, 'image/png', 'mutation { upload }')],
  ['that was cut off', 415, () => postPhoto(ANNA, photo.subarray(0, -20))],
  ['that is none', 415, () => postPhoto(ANNA, Buffer.from('text'))],
  ['without a token', 401, () => fetch(`${context.server.url}/dorar/main/v1`, { method: 'POST' })],
])('a photo %s is refused', async (_, status, post) => {
  expect((await post()).status).toBe(status);
  // Only a malformed request, answered with 400, leaves a complaint; 401 and 415 leave none.
  expect(complaints() !== '').toBe(status === 400);
});

test('a video that was cut off, or is none, is refused', async () => {
  const clip = readFileSync('server/clips/snow.mp4');
  const files = [clip, clip.subarray(0, -20), photo, Buffer.from('text')];
  const answers = files.map(async (body) => {
    const address = await sign();
    await fetch(address, { method: 'PUT', body: new Uint8Array(body) });
    // The size is the true one, so a 415 can only be due to the content.
    return announce(address, ANNA, body.length);
  });
  const whole = { videoUploaded: expect.any(String) };
  expect(await Promise.all(answers)).toEqual([whole, 415, 415, 415]);
});

test('uploads misbehave on demand', async () => {
  const { faults } = context.server;
  faults.refuseNextPhoto();
  // The elements are evaluated one after the other, so the fault hits the first request and is
  // spent by the second.
  expect([(await postPhoto(ANNA)).status, (await postPhoto(ANNA)).status]).toEqual([500, 200]);

  faults.breakNextUpload();
  await expect(postPhoto(ANNA)).rejects.toThrow();
  const { getUrlToUpload: address } = await askVideo(ANNA, 'query { getUrlToUpload }');
  const put = () => fetch(address, { method: 'PUT', body: Buffer.alloc(1_000_000) });
  faults.breakNextUpload();
  await expect(put()).rejects.toThrow();
  // The broken attempt has not used up the address, so a client may try again with the same one.
  expect((await put()).status).toBe(200);

  faults.delayUploads(60_000);
  let isAnswered = false;
  const slow = postPhoto(ANNA).then(() => (isAnswered = true));
  await aMoment();
  expect(isAnswered).toBe(false);
  // This has to let go the request that already waits, or the next line would sit out the whole
  // minute.
  faults.delayUploads(0);
  await slow;
});

test('videos that are held back become playable wherever they went meanwhile', async () => {
  const [anna, ilya] = await Promise.all([ANNA, ILYA].map(context.connect));
  const { faults, world } = context.server;
  faults.holdVideos();
  const videoId = await upload(ANNA, 'video/mp4', MOVING);
  const note = await upload(ANNA, 'video/mp4', 'note');
  const { id } = await anna.ask('message', letter([{ type: 'video', videoId }]));
  const forward = { to: ANNA, text: '', localId: crypto.randomUUID(), forward: [id] };
  const { id: forwarded } = await ilya.ask('message', { message: forward });
  await anna.ask('message', letter([{ type: 'videoNote', publicId: note, durationMs: 1 }]));
  // The third message, after the original and its forward. A note has its address at once, even
  // while there is no file behind it.
  const [{ url: noteUrl }] = [...world.messages.values()][2].attachments as { url: string }[];
  expect((await fetch(context.server.url + noteUrl, { method: 'HEAD' })).status).toBe(404);

  faults.releaseVideos();
  const playable = { type: 'video', id: videoId, url: expect.any(String) };
  const both = [
    await ilya.next('messageAttachmentHappened'),
    await ilya.next('messageAttachmentHappened'),
  ];
  // The original comes first with the video itself; in the forward the video sits one level
  // deeper, inside the forwarded message.
  expect(both.map(({ data }) => data)).toEqual([
    { messageId: id, attachments: [playable] },
    {
      messageId: forwarded,
      attachments: [
        expect.objectContaining({ message: expect.objectContaining({ attachments: [playable] }) }),
      ],
    },
  ]);
  expect(await read(noteUrl)).toEqual([200, 'video/mp4', 'note']);
});

test('an edit and a scheduled message bring their media along', async () => {
  const [anna, ilya] = await Promise.all([ANNA, ILYA].map(context.connect));
  const [first, second] = [await uploadPhoto(ANNA), await uploadPhoto(ANNA)];
  const scheduleDate = Math.ceil(Date.now() / 1000) + 600;
  await anna.ask('message', { ...letter([{ type: 'image', url: first }]), scheduleDate });
  // Sends what is scheduled now, instead of waiting for the ten minutes to pass.
  context.server.sendScheduled();
  const photoAt = (url: string) => [{ type: 'image', url, width: 40, height: 30 }];
  const { message } = (await ilya.next<{ message: { id: number } }>('message')).data;
  expect(message).toMatchObject({ attachments: photoAt(first), media: [{ type: 'image' }] });

  const media = [{ type: 'image', url: second }];
  await anna.ask('messageEdit', { messageId: message.id, text: '', media });
  expect((await ilya.next('messageWasEdited')).data).toMatchObject({
    attachments: photoAt(second),
  });
});
