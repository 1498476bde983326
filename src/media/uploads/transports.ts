/** Brings files to the media servers, over HTTP. Whatever fails here says why in words for the log. */
import { captureUploadDiag } from '@/lib/clientLog';
import { config } from '@/lib/config';
import { Messenger } from '@/lib/messenger';
import { warnBg } from '@/lib/warnBg';
import { withTimeout } from '@/lib/withTimeout';
import { appFolders, copyToCache, fileInfo } from '@/platform/files/localFiles';
import { uploadFile, type UploadOptions } from '@/platform/files/uploadFile';
import { untilLogout } from '@/store/sameSession';

import { type LocalAsset, discardOwnCopy } from './assets';
import { refusedWith } from './limits';

export interface UploadWatch {
  /** Is told the part that has been sent, 0 to 1. */
  onProgress?: (fraction: number) => void;
  /** Asked before each request: an upload ends where nobody wants it any more. */
  isWanted?: () => boolean;
}

/** After a logout, the requests that are left would go out in the next user's name. */
const untilSessionEnds = ({ onProgress, isWanted = () => true }: UploadWatch): UploadWatch => {
  const isSameSession = untilLogout();
  return { onProgress, isWanted: () => isWanted() && isSameSession() };
};

const assertWanted = ({ isWanted }: UploadWatch) => {
  if (isWanted?.() === false) throw new Error('upload is no longer wanted');
};

const authorization = (): Record<string, string> => {
  const token = Messenger.getToken();
  return token ? { Authorization: `Bearer ${token}` } : {};
};

const isOkStatus = (status: number) => status >= 200 && status < 300;

export const uriSchemeOf = (uri: string) => uri.split(':', 1)[0];

const assertSourceReadable = async (uri: string) => {
  const { exists, size } = await fileInfo(uri);
  const name = uri.split('/').pop();
  if (!exists) throw new Error(`upload source is gone: ${name}`);
  // Other apps needn't tell how large their files are.
  if (size === 0 && !uri.startsWith('content:')) throw new Error(`upload source is empty: ${name}`);
};

const progressAdapter = ({ onProgress }: UploadWatch): UploadOptions['onProgress'] =>
  onProgress && ((sent, total) => total > 0 && onProgress(sent / total));

export const fileSize = async (uri: string, tag: string) => {
  try {
    return (await fileInfo(uri)).size;
  } catch (error) {
    warnBg(tag, error);
    return undefined;
  }
};

/** Packages may not read a file that lies outside the app's own folders. */
export const needsCacheCopy = (uri: string, folders: readonly string[]) =>
  uri.startsWith('file://') && !folders.some((folder) => folder && uri.startsWith(folder));

export const cacheCopyName = (name: string, tag: string | number) => {
  const dot = name.lastIndexOf('.');
  return `upload-${tag}${dot > 0 ? name.slice(dot) : ''}`;
};

/** The address of the uploaded photo. */
export const uploadPhoto = async (asset: LocalAsset, options: UploadWatch = {}) => {
  const watch = untilSessionEnds(options);
  await assertSourceReadable(asset.uri);
  assertWanted(watch);
  const headers = authorization();
  const { status, body } = await uploadFile(config.dorarPhotoUrl, asset.uri, {
    method: 'POST',
    fieldName: 'photo',
    mimeType: asset.mime,
    name: asset.name,
    parameters: { query: 'mutation { uploadPhoto { id, photo_original } }' },
    headers: { Accept: 'application/json', ...headers },
    onProgress: progressAdapter(watch),
  });
  const auth = headers.Authorization ? 'sent' : 'none';
  if (!isOkStatus(status)) {
    const diagnosis = `uploadPhoto: HTTP ${status} (auth=${auth}): ${body.slice(0, 200)}`;
    throw refusedWith(status, asset.kind, diagnosis);
  }
  const { address, fault } = readPhotoAnswer(body);
  if (address) return address;
  throw new Error(`uploadPhoto: ${fault} (auth=${auth}) body=${body.slice(0, 300)}`);
};

const readPhotoAnswer = (body: string) => {
  try {
    const address: unknown = JSON.parse(body)?.data?.uploadPhoto?.photo_original;
    if (address && typeof address === 'string') return { address };
    return { fault: 'uploadPhoto: no photo_original in response' };
  } catch {
    return { fault: 'uploadPhoto: malformed response' };
  }
};

/** As long as the phone waits while it sends a file. `fetch` would wait for ever. */
const ANSWER_LIMIT_MS = 60_000;

const askVideoServer = async (query: string, watch: UploadWatch) => {
  assertWanted(watch);
  return withTimeout(postQuery(query), ANSWER_LIMIT_MS);
};

const postQuery = async (query: string) => {
  const response = await fetch(config.dorarVideoUrl, {
    method: 'POST',
    headers: {
      'Content-Type': 'application/json',
      Accept: 'application/json',
      ...authorization(),
    },
    body: JSON.stringify({ query }),
  });
  if (!isOkStatus(response.status)) throw new Error(`video gqapi: HTTP ${response.status}`);
  return response.json();
};

let copies = 0;

const copyForUpload = async ({ uri, name }: LocalAsset) =>
  needsCacheCopy(uri, appFolders()) ? copyToCache(uri, cacheCopyName(name, copies++)) : undefined;

/** Sends the file's bytes to a signed address and returns the status. */
const putBinary = async (address: string, asset: LocalAsset, watch: UploadWatch) => {
  assertWanted(watch);
  const copy = await copyForUpload(asset);
  const { kind, mime, size = null } = asset;
  const uriScheme = uriSchemeOf(asset.uri);
  const context = { kind, uriScheme, neededCopy: copy !== undefined, mime, size };
  const uri = copy ?? asset.uri;
  try {
    await assertSourceReadable(uri);
    const onProgress = progressAdapter(watch);
    assertWanted(watch);
    const { status } = await uploadFile(address, uri, { method: 'PUT', onProgress });
    if (kind === 'video') captureUploadDiag({ ...context, status });
    return status;
  } catch (error) {
    if (watch.isWanted?.()) captureUploadDiag({ ...context, phase: 'putBinary' }, error);
    throw error;
  } finally {
    if (copy) discardOwnCopy(copy);
  }
};

/** Both ways of sending large files take the same three steps under names of their own. */
interface Steps<Id> {
  name: string;
  askAddress: string;
  announce: string;
  idName: string;
  isId: (value: unknown) => value is Id;
}

/** In the order of the list. */
const mutation = (name: string, args: Record<string, string | number>) => {
  const list = Object.entries(args).map(([key, value]) => `${key}: ${JSON.stringify(value)}`);
  return `mutation { ${name}(${list.join(', ')}) }`;
};

const uploadInSteps = async <Id>(
  asset: LocalAsset,
  watch: UploadWatch,
  { name, askAddress, announce, idName, isId }: Steps<Id>,
  argsFor: (signedUrl: string) => Record<string, string | number>,
): Promise<Id> => {
  const signed = (await askVideoServer(`query { ${askAddress} }`, watch))?.data?.[askAddress];
  if (!signed || typeof signed !== 'string') throw new Error(`${askAddress}: no url`);
  const status = await putBinary(signed, asset, watch);
  if (!isOkStatus(status)) throw refusedWith(status, asset.kind, `${name}: PUT HTTP ${status}`);
  const answer = await askVideoServer(mutation(announce, argsFor(signed)), watch);
  const told: unknown = answer?.data?.[announce];
  if (typeof told !== 'string') {
    throw new Error(`${announce}: no data (${JSON.stringify(answer).slice(0, 200)})`);
  }
  const id: unknown = JSON.parse(told)?.[idName];
  if (!isId(id)) throw new Error(`${announce}: no ${idName} (${told})`);
  return id;
};

const VIDEO: Steps<number> = {
  name: 'uploadVideo',
  askAddress: 'getUrlToUpload',
  announce: 'videoUploaded',
  idName: 'videoId',
  isId: (value) => typeof value === 'number',
};

const STORE_ONLY: Steps<string> = {
  name: 'uploadStoreOnlyMedia',
  askAddress: 'getUrlToUploadAudio',
  announce: 'audioUploaded',
  idName: 'public_id',
  isId: (value): value is string => typeof value === 'string' && value !== '',
};

/** The id of the uploaded video. */
export const uploadVideo = (asset: LocalAsset, userId: number, watch: UploadWatch = {}) => {
  const { name, size = 0, mime: type } = asset;
  return uploadInSteps(asset, untilSessionEnds(watch), VIDEO, (signedUrl) => ({
    signedUrl,
    name,
    lastModified: Date.now(),
    size,
    type,
    userId,
  }));
};

/** For voice clips, video notes and posters, which the server keeps as they are. The file's public id. */
export const uploadStoreOnlyMedia = (
  asset: LocalAsset,
  userId: number,
  watch: UploadWatch = {},
) => {
  const { durationMs = 0, size = 0, mime: type } = asset;
  return uploadInSteps(asset, untilSessionEnds(watch), STORE_ONLY, (signedUrl) => ({
    signedUrl,
    durationMs: Math.round(durationMs),
    size,
    type,
    userId,
  }));
};

/** `frame` is a JPEG file, `clipName` the name of the clip that it is taken from. */
export const uploadPosterFrame = async (
  frame: string,
  clipName: string,
  userId: number,
  watch: Pick<UploadWatch, 'isWanted'> = {},
) => {
  const session = untilSessionEnds(watch);
  const poster: LocalAsset = {
    uri: frame,
    kind: 'image',
    name: `${clipName}.poster.jpg`,
    mime: 'image/jpeg',
    durationMs: 1,
    size: (await fileSize(frame, 'clip.poster.size')) || 1,
  };
  return uploadStoreOnlyMedia(poster, userId, session);
};
