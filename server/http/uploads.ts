/** Takes photos in one request; all else in three: an address, the file, its announcement. */
import { randomUUID } from 'node:crypto';
import { createWriteStream } from 'node:fs';
import { rm, writeFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { pipeline } from 'node:stream/promises';

import type { Backend } from '../backend';
import {
  between,
  exactly,
  filledText,
  id,
  Malformed,
  matching,
  oneOf,
  record,
  text,
  type Fields,
  type Values,
} from '../check';
import { readBody, sendDone, sendNothing, signedIn } from './answer';
import type { Faults } from '../live/faults';
import { pictureFacts } from '../uploads/pictureFacts';
import { uploadAddress } from '../uploads/uploads';
import { videoFacts } from '../uploads/videoFacts';

const LARGEST_PHOTO = 32 * 1024 * 1024;
const SIGNED_PATH = '/upload/';

/** The body as it comes in. A fault may hang up in its middle. */
async function* incoming(request: IncomingMessage, faults: Faults) {
  const size = Number(request.headers['content-length'] ?? 0);
  const last = faults.takeUploadBreak() ? size / 2 : Infinity;
  let length = 0;
  for await (const chunk of request as AsyncIterable<Buffer>) {
    length += chunk.length;
    if (length >= last) {
      request.socket.destroy();
      throw new Error('The line was cut on purpose');
    }
    yield chunk;
  }
}

const checkAccept = ({ headers }: IncomingMessage) => {
  if (headers.accept !== 'application/json') throw new Malformed('Accept is not application/json');
};

const photoForm = record({
  query: exactly('mutation { uploadPhoto { id, photo_original } }'),
  photo: (file: unknown, name: string) => {
    if (!(file instanceof Blob)) throw new Malformed(`${name} is no file`);
    oneOf('image/jpeg', 'image/jpg', 'image/png')(file.type, `${name}.type`);
    return file;
  },
});

const readPhoto = async (request: IncomingMessage, faults: Faults) => {
  const type = request.headers['content-type'] ?? '';
  if (!type.startsWith('multipart/form-data')) throw new Malformed('body is no form');
  const chunks: Buffer[] = [];
  let length = 0;
  for await (const chunk of incoming(request, faults)) {
    length += chunk.length;
    if (length <= LARGEST_PHOTO) chunks.push(chunk);
  }
  if (length > LARGEST_PHOTO) return undefined;
  const form = new Response(Buffer.concat(chunks), { headers: { 'Content-Type': type } });
  const fields = await form.formData().catch(() => {
    throw new Malformed('body is a broken form');
  });
  // React Native's types of a form know no iterator.
  const entries = fields as unknown as Iterable<[string, unknown]>;
  const { photo } = photoForm(Object.fromEntries(entries), '');
  return Buffer.from(await photo.arrayBuffer());
};

export const takePhoto = async (
  backend: Backend,
  request: IncomingMessage,
  response: ServerResponse,
) => {
  const { faults, uploads } = backend;
  const owner = signedIn(backend, request);
  if (!owner) return sendNothing(response, 401);
  checkAccept(request);
  const bytes = await readPhoto(request, faults);
  await faults.delayUpload();
  if (faults.takePhotoRefusal()) return sendNothing(response, 500);
  const facts = bytes && pictureFacts(bytes);
  if (!facts) return sendNothing(response, bytes ? 415 : 413);

  const { type, width, height } = facts;
  const path = uploads.newFile();
  await writeFile(path, bytes);
  const address = uploadAddress(type);
  const file = { type, path, size: bytes.length };
  uploads.add(address, { owner, address, file, width, height, isReady: true });
  const uploadPhoto = { id: backend.world.newId(), photo_original: address };
  await sendDone(backend, response, { data: { uploadPhoto } });
};

/** What is sent to a signed address, straight to the disk. */
export const takeFile = async (
  backend: Backend,
  request: IncomingMessage,
  response: ServerResponse,
) => {
  const { faults, uploads } = backend;
  const secret = request.url!.slice(SIGNED_PATH.length);
  if (request.headers.authorization) throw new Malformed('Authorization is not for this address');
  const address = uploads.openAddress(secret);
  if (!address) return sendNothing(response, 403);
  const path = uploads.newFile();
  const target = createWriteStream(path);
  try {
    await pipeline(incoming(request, faults), target);
  } catch (error) {
    await rm(path, { force: true });
    throw error;
  }
  // Two at once to one address: the first to end has it.
  if (address.stored) return sendNothing(response, 403);
  address.stored = { path, size: target.bytesWritten };
  await faults.delayUpload();
  await sendDone(backend, response, undefined, 200);
};

export const isSignedPath = (path: string) => path.startsWith(SIGNED_PATH);

const VALUE = String.raw`("(?:[^"\\]|\\.)*"|\d+)`;

/** Reads "mutation { NAME(field: value, …) }" with exactly these fields in this order. */
const announcement = <V extends object>(name: string, fields: Fields<V>) => {
  const names = Object.keys(fields);
  const values = names.map((field) => `${field}: ${VALUE}`).join(', ');
  const form = new RegExp(String.raw`^mutation \{ ${name}\(${values}\) \}$`);
  return (query: string): Values<V> | undefined => {
    const [, ...found] = form.exec(query) ?? [];
    if (!found.length) return undefined;
    const held = found.map((value, index) => [names[index], JSON.parse(value)]);
    return record(fields)(Object.fromEntries(held), '');
  };
};

const size = between(0, Infinity);

const videoUploaded = announcement('videoUploaded', {
  signedUrl: filledText,
  name: text,
  lastModified: between(Date.UTC(2020), Infinity),
  size,
  type: matching(/^video\/[\w.+-]+$/, 'the type of a video'),
  userId: id,
});

const audioUploaded = announcement('audioUploaded', {
  signedUrl: filledText,
  durationMs: between(0, Infinity),
  size,
  type: oneOf('audio/mp4', 'video/mp4', 'image/jpeg'),
  userId: id,
});

interface Announced {
  signedUrl: string;
  size: number;
  type: string;
  userId: number;
}

/** The upload's id, the same again when the first answer got lost; none for a video that can't be read. */
const announce = async (
  { faults, uploads, world }: Backend,
  owner: number,
  isVideo: boolean,
  { signedUrl, size, type, userId }: Announced,
) => {
  const address = uploads.signedAddress(signedUrl.split(SIGNED_PATH)[1]);
  if (!address?.stored) throw new Malformed('signedUrl has got no file');
  if (address.owner !== owner || userId !== owner) throw new Malformed("userId is another's");
  if (address.isVideo !== isVideo) throw new Malformed('signedUrl is for other files');
  // A poster's size may be unknown, too.
  const isUnknown = size === 0 || (size === 1 && type === 'image/jpeg');
  if (!isUnknown && size !== address.stored.size) throw new Malformed("size is not the file's");
  const facts = isVideo ? await videoFacts(address.stored.path) : {};
  if (!facts) return undefined;
  if (address.id) return address.id;

  const id = isVideo ? world.newId() : randomUUID();
  // A video is prepared until it has been sent; notes are there at once.
  const isReady = !isVideo && (type !== 'video/mp4' || !faults.holdsVideos);
  const file = { type, ...address.stored };
  uploads.add(id, { owner, address: uploadAddress(type), file, ...facts, isReady });
  address.id = id;
  return id;
};

const answerVideoQuery = async (
  backend: Backend,
  owner: number,
  query: string,
  origin: string,
): Promise<Record<string, string> | undefined> => {
  const sign = (isVideo: boolean) => origin + SIGNED_PATH + backend.uploads.sign(owner, isVideo);
  if (query === 'query { getUrlToUpload }') return { getUrlToUpload: sign(true) };
  if (query === 'query { getUrlToUploadAudio }') return { getUrlToUploadAudio: sign(false) };
  const video = videoUploaded(query);
  if (video) {
    const videoId = await announce(backend, owner, true, video);
    return videoId ? { videoUploaded: JSON.stringify({ videoId }) } : undefined;
  }
  const other = audioUploaded(query);
  if (!other) throw new Malformed('query is not a known one');
  const publicId = await announce(backend, owner, false, other);
  return { audioUploaded: JSON.stringify({ public_id: publicId }) };
};

export const answerVideo = async (
  backend: Backend,
  request: IncomingMessage,
  response: ServerResponse,
) => {
  const owner = signedIn(backend, request);
  if (!owner) return sendNothing(response, 401);
  checkAccept(request);
  const { query } = await readBody(request, record({ query: filledText }));
  const { host, 'x-forwarded-proto': scheme = 'http' } = request.headers;
  const data = await answerVideoQuery(backend, owner, query, `${scheme}://${host}`);
  await backend.faults.delayUpload();
  if (data) await sendDone(backend, response, { data });
  else sendNothing(response, 415);
};
