import type { Attachment } from '@/messages/types';

import type { Content } from './content/types';
import { drawPhoto } from './pictures';
import { serveTests } from './testServer';

const [ANNA, ILYA] = [1, 2];
const content: Content = {
  people: [ANNA, ILYA].map((id) => ({ id, name: `Гость ${id}`, seenMinutesAgo: 5 })),
  groups: [],
  channels: [],
  bots: [],
  conversations: [],
};
const context = serveTests(content);

const photo = drawPhoto('tent', 40, 30);
const PHOTO_QUERY = 'mutation { uploadPhoto { id, photo_original } }';

const headersOf = (userId: number) => ({
  Accept: 'application/json',
  Authorization: `Bearer ${context.server.tokenFor(userId)}`,
});

const postPhoto = (userId: number, bytes = photo, type = 'image/png', query = PHOTO_QUERY) => {
  const body = new FormData();
  body.append('query', query);
  body.append('photo', new Blob([new Uint8Array(bytes)], { type }), 'photo');
  const url = `${context.server.url}/dorar/main/v1`;
  return fetch(url, { method: 'POST', headers: headersOf(userId), body });
};

const uploadPhoto = async (userId: number): Promise<string> =>
  (await (await postPhoto(userId)).json()).data.uploadPhoto.photo_original;

const askVideo = async (userId: number, query: string) => {
  const headers = { ...headersOf(userId), 'Content-Type': 'application/json' };
  const body = JSON.stringify({ query });
  const url = `${context.server.url}/dorar/video/v1`;
  const answer = await fetch(url, { method: 'POST', headers, body });
  return answer.ok ? (await answer.json()).data : answer.status;
};

/** Sends a file through all three steps and gives back its id. */
const upload = async (userId: number, type: string, bytes: string): Promise<string | number> => {
  const isVideo = type.startsWith('video/') && !bytes.startsWith('note');
  const address = isVideo ? 'getUrlToUpload' : 'getUrlToUploadAudio';
  const signedUrl: string = (await askVideo(userId, `query { ${address} }`))[address];
  expect((await fetch(signedUrl, { method: 'PUT', body: bytes })).status).toBe(200);
  const start = `signedUrl: ${JSON.stringify(signedUrl)}, `;
  const end = `size: ${bytes.length}, type: "${type}", userId: ${userId}) }`;
  const query = isVideo
    ? `mutation { videoUploaded(${start}name: "a \\"b\\".mp4", lastModified: ${Date.now()}, ${end}`
    : `mutation { audioUploaded(${start}durationMs: 1, ${end}`;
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
  const videoId = await upload(ANNA, 'video/quicktime', 'moving');
  const voice = await upload(ANNA, 'audio/mp4', 'spoken');
  const note = await upload(ANNA, 'video/mp4', 'note');
  const media = [
    { type: 'image', url },
    { type: 'video', videoId, width: 4, height: 3, posterPublicId },
    { type: 'audio', publicId: voice, durationMs: 900.5, waveform: [1, 31] },
    { type: 'videoNote', publicId: note, durationMs: 800, dimension: 400, posterPublicId },
  ];
  expect(await anna.ask('message', letter(media))).toMatchObject({ status: true });

  const { message } = (await ilya.next<{ message: { attachments: Attachment[] } }>('message')).data;
  const [image, video, audio, videoNote] = message.attachments;
  expect(image).toEqual({ type: 'image', url, width: 40, height: 30 });
  const imageUrl = expect.stringMatching(/^\/media\/upload\/.+\.jpg$/);
  expect(video).toEqual({ type: 'video', id: videoId, url: null, width: 4, height: 3, imageUrl });
  expect(audio).toMatchObject({ durationMs: 900.5, waveform: [1, 31] });
  expect(videoNote).toMatchObject({ durationMs: 800, dimension: 400, posterUrl: imageUrl });

  const [ready] = await Promise.all(
    [anna, ilya].map((client) =>
      client.next<{ attachments: Attachment[] }>('messageAttachmentHappened'),
    ),
  );
  const [, playable] = ready.data.attachments as { url: string }[];
  expect(playable).toEqual({ ...video, url: expect.any(String) });
  expect(await read(playable.url)).toEqual([200, 'video/quicktime', 'moving']);
  expect(await read((audio as { url: string }).url)).toEqual([200, 'audio/mp4', 'spoken']);
  expect(await read((videoNote as { url: string }).url)).toEqual([200, 'video/mp4', 'note']);
});
