/** Stages files, uploads them a few at a time, and wakes the messages that wait for them. */
import { captureUploadDiag } from '@/lib/clientLog';
import { warnBg } from '@/lib/warnBg';
import { applyCommittedVideoPoster } from '@/messages/applyCommittedVideoPoster';
import { flushOutbox, giveUp, outbox } from '@/messages/outbox/outbox';
import { fileInfo } from '@/platform/files/localFiles';
import { randomUuid } from '@/platform/randomUuid';
import type { ChatKey } from '@/store/chatKey';
import { needed } from '@/store/needed';
import type { AppThunk, RootState } from '@/store/types';

import { assetOf, type LocalAsset, registerAsset, releaseOwnedCopy, uploadAsset } from './assets';
import { toUploadable, videoThumbnail } from './frames';
import { createUploadGate } from './gate';
import { checkAssetSize, MediaUserError, stagingRoom } from './limits';
import { selectChatUploads, selectUploadItem } from './selectors';
import { uploadsActions } from './slice';
import {
  uploadPhoto,
  uploadPosterFrame,
  uploadStoreOnlyMedia,
  uploadVideo,
  uriSchemeOf,
  type UploadWatch,
} from './transports';
import type { UploadItem } from './types';

/**
 * Shown for a failure that is not a `MediaUserError`; the error itself goes to `report`.
 */
const FAILED = 'Не удалось загрузить';

/**
 * One gate serves the uploads of all chats. `uploadOnce` waits here under its `mediaKey` and gives
 * the place back in a `finally`.
 */
const gate = createUploadGate({ max: 4, staleAfterMs: 600_000, now: Date.now });

/** Transports report far more often than a screen shows. */
const PROGRESS_PAUSE_MS = 100;

/**
 * The first report passes at once, because `last` starts at minus infinity. Later ones within the
 * pause are dropped, not postponed: with a pause of 100, reports at 0, 60 and 120 ms tell the
 * first and the third. So the last fraction may go untold, and completion has to come from
 * `setDone`.
 */
const atMostEvery = (pauseMs: number, tell: (fraction: number) => void) => {
  let last = -Infinity;
  return (fraction: number) => {
    const now = performance.now();
    if (now - last < pauseMs) return;
    last = now;
    tell(fraction);
  };
};

/**
 * The random `clientKey` made here is what later ties the store's item to its registered asset.
 * Sizes are taken over as a pair, when both are non-zero, while a duration of 0 is kept, since it
 * is compared with `undefined`.
 */
const itemOf = (asset: LocalAsset): UploadItem => {
  const { uri, kind, width, height, durationMs, waveform, dimension } = asset;
  return {
    clientKey: randomUuid(),
    kind,
    localUri: uri,
    status: 'queued',
    progress: 0,
    ...(width && height && { width, height }),
    ...(durationMs !== undefined && { durationMs }),
    ...(waveform && { waveform }),
    ...(dimension && { dimension }),
  };
};

const stage =
  (mediaKey: string, assets: readonly LocalAsset[]): AppThunk<string[]> =>
  (dispatch) => {
    const items = assets.map(itemOf);
    // `uploadAsset` is given nothing but the key, so the asset has to be registered under it
    // before an upload starts.
    items.forEach(({ clientKey }, i) => registerAsset(clientKey, assets[i]));
    dispatch(uploadsActions.addItems({ chatKey: mediaKey, items }));
    // This has to follow `addItems`: both `uploadItem` and `showPoster` give up when the store has
    // no such item.
    for (const item of items) dispatch(startUpload(mediaKey, item));
    return items.map(({ clientKey }) => clientKey);
  };

/**
 * Expects the item in the store and its asset registered. The upload and the local preview run
 * side by side, and neither is awaited.
 */
export const startUpload =
  (mediaKey: string, item: UploadItem): AppThunk =>
  (dispatch) => {
    const { clientKey, kind, localUri } = item;
    dispatch(runUpload(mediaKey, item));
    if (kind === 'video') void dispatch(showPoster(mediaKey, clientKey, localUri));
  };

/** Stages as many as there is room for, and returns their keys. */
export const addMedia =
  (mediaKey: string, assets: readonly LocalAsset[], cap?: number): AppThunk<string[]> =>
  (dispatch, getState) => {
    const room = stagingRoom(selectChatUploads(mediaKey)(getState()).length, cap);
    // What exceeds the room gets no key, so nothing could release it later. With room for 3 of 5
    // files, the last two are released here and the first three are staged.
    assets.slice(room).forEach(releaseOwnedCopy);
    const taken = assets.slice(0, room);
    return taken.length ? (dispatch(stage(mediaKey, taken)) ?? []) : [];
  };

/** A voice message or a video note. */
export const addRecording =
  (mediaKey: string, asset: LocalAsset): AppThunk =>
  (dispatch) => {
    // A recording is staged without asking `stagingRoom`, so a full composer doesn't turn it away.
    dispatch(stage(mediaKey, [asset]));
  };

/** Whole frames of a hundred videos at once are more than a phone can hold. */
const previews = createUploadGate({ max: 4, staleAfterMs: 10_000, now: Date.now });

const showPoster =
  (mediaKey: string, clientKey: string, video: string): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const leave = await previews.acquire(mediaKey);
    // Asked after the wait, as the item may have been removed meanwhile; then no frame is taken.
    const isWanted = !!selectUploadItem(mediaKey, clientKey)(getState());
    const posterUri = isWanted ? await videoThumbnail(video) : undefined;
    leave();
    if (!posterUri) return;
    dispatch(uploadsActions.setPosterUri({ chatKey: mediaKey, clientKey, posterUri }));
    // Media of an edited message belong to no pending one, so there it changes nothing.
    dispatch(applyCommittedVideoPoster(mediaKey as ChatKey, clientKey, posterUri));
  };

/**
 * Puts items of an earlier run of the app back, each with the asset at its place in the list. Finished ones
 * keep their result, others start again with `startUpload`.
 */
export const restoreUploads =
  (mediaKey: string, items: readonly UploadItem[], assets: readonly LocalAsset[]): AppThunk =>
  (dispatch) => {
    // Nothing is transferring for an item saved as 'uploading', so one that stood at 0.6 goes back
    // to 'queued' at 0. The other fields survive, among them `posterPublicId`, which spares
    // `uploadClipPoster` a second upload.
    const restored = items.map((item): UploadItem => {
      if (item.status === 'done') return item;
      return { ...item, status: 'queued', progress: 0, error: undefined };
    });
    restored.forEach(({ clientKey }, i) => registerAsset(clientKey, assets[i]));
    dispatch(uploadsActions.addItems({ chatKey: mediaKey, items: restored }));
  };

export const retryUpload =
  (mediaKey: string, clientKey: string): AppThunk =>
  (dispatch, getState) => {
    const item = selectUploadItem(mediaKey, clientKey)(getState());
    // A second press would upload it twice.
    if (item?.status !== 'failed') return;
    dispatch(uploadsActions.retryItem({ chatKey: mediaKey, clientKey }));
    // `item` was read before `retryItem` and still says 'failed', which does no harm: `runUpload`
    // reads its key and kind alone. The local preview isn't made again, as it would be with
    // `startUpload`.
    dispatch(runUpload(mediaKey, item));
  };

/** Nothing happens to an item that is gone when its turn comes: removed, or its user logged out. */
const uploadOnce =
  (mediaKey: string, clientKey: string): AppThunk<Promise<void>> =>
  async (dispatch) => {
    const leave = await gate.acquire(mediaKey);
    try {
      await uploadAsset(clientKey, async (asset) => {
        await dispatch(uploadItem(mediaKey, clientKey, asset));
      });
    } finally {
      // `uploadItem` catches what goes wrong in a transfer, but `uploadAsset` may fail by itself,
      // and the place must be given back then too.
      leave();
    }
  };

/** What can't be told counts as there: its upload finds out. */
const isThere = async (asset?: LocalAsset) => {
  if (!asset) return false;
  const { exists } = await fileInfo(asset.uri).catch(() => ({ exists: true }));
  return exists;
};

/** A voice message has no button to try again, and nobody can choose a lost recording anew. */
const uploadVoice = needed((mediaKey: string, clientKey: string) => async (dispatch, getState) => {
  // An earlier attempt may have left the item 'failed', so it is reset before it is sent again.
  dispatch(uploadsActions.retryItem({ chatKey: mediaKey, clientKey }));
  await dispatch(uploadOnce(mediaKey, clientKey));
  const item = selectUploadItem(mediaKey, clientKey)(getState());
  if (!item || item.status === 'done') return true;
  // While the recording still exists, another attempt can succeed, so the matter is left open.
  if (await isThere(assetOf(clientKey))) return false;
  // The file is lost, so the message that waits for it is given up. If the outbox has no such
  // message, the result stays false.
  const entry = outbox.get(item.committedTo ?? '');
  if (entry) dispatch(giveUp(entry));
  return !!entry;
});

const runUpload =
  (mediaKey: string, { clientKey, kind }: UploadItem): AppThunk =>
  (dispatch) =>
    void dispatch((kind === 'audio' ? uploadVoice : uploadOnce)(mediaKey, clientKey));

/**
 * Takes an item from 'queued' through 'uploading' to 'done' or 'failed'. It doesn't reject when
 * the transfer fails: the failure ends up in the item's state.
 */
const uploadItem =
  (mediaKey: string, clientKey: string, asset: LocalAsset): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const item = { chatKey: mediaKey, clientKey };
    const isWanted = () => !!selectUploadItem(mediaKey, clientKey)(getState());
    if (!isWanted()) return;
    try {
      // Checked before any request, so an oversized file costs no traffic.
      const refusal = checkAssetSize(asset);
      if (refusal) throw new MediaUserError(refusal);
      dispatch(uploadsActions.setUploading(item));
      const onProgress = atMostEvery(PROGRESS_PAUSE_MS, (progress) =>
        dispatch(uploadsActions.setProgress({ ...item, progress })),
      );
      const result = await dispatch(transfer(mediaKey, clientKey, asset, { onProgress, isWanted }));
      dispatch(uploadsActions.setDone({ ...item, ...result }));
    } catch (error) {
      // A removed item makes the transports throw between requests. That is no failure to show or
      // report.
      if (!isWanted()) return;
      const isForUser = error instanceof MediaUserError;
      if (!isForUser) report(asset, error);
      dispatch(uploadsActions.setFailed({ ...item, error: isForUser ? error.message : FAILED }));
    }
    // Reached after success and failure alike, since a waiting message has to learn of either.
    dispatch(flushOutbox());
  };

/**
 * The diagnosis carries the scheme of the file's address instead of the whole path.
 */
const report = ({ kind, uri, mime, size }: LocalAsset, error: unknown) => {
  warnBg('uploadItem', error);
  const uriScheme = uriSchemeOf(uri);
  captureUploadDiag({ kind, uriScheme, mime, size: size ?? null, phase: 'uploadItem' }, error);
};

/**
 * Each kind fills its own part: a photo `url`, a video `videoId`, voice and video notes `publicId`
 * with `dimension`.
 */
type Result = Pick<UploadItem, 'url' | 'videoId' | 'publicId' | 'dimension'>;

const transfer =
  (
    mediaKey: string,
    clientKey: string,
    asset: LocalAsset,
    watch: UploadWatch,
  ): AppThunk<Promise<Result>> =>
  async (dispatch, getState) => {
    const { kind, dimension } = asset;
    // Photos leave before the user id is read, because `uploadPhoto` doesn't take one.
    if (kind === 'image') return { url: await uploadPhoto(await toUploadable(asset), watch) };
    const { userId } = getState().auth;
    if (userId === null) {
      throw new Error(`${kind === 'video' ? 'uploadVideo' : 'uploadStoreOnlyMedia'}: no userId`);
    }
    // Awaited before the clip, so that `posterPublicId` is in the store when `setDone` and
    // `flushOutbox` follow.
    if (kind !== 'audio') await dispatch(uploadClipPoster(mediaKey, clientKey, asset, userId));
    if (kind === 'video') return { videoId: await uploadVideo(asset, userId, watch) };
    return { publicId: await uploadStoreOnlyMedia(asset, userId, watch), dimension };
  };

/** Gives a clip its still picture on the server, once. Never fails: a clip does without. */
const uploadClipPoster =
  (
    mediaKey: string,
    clientKey: string,
    { uri, name }: LocalAsset,
    userId: number,
  ): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const find = (state: RootState) => selectUploadItem(mediaKey, clientKey)(state);
    // A retry finds the poster of the earlier attempt here and doesn't send it again.
    if (find(getState())?.posterPublicId) return;
    try {
      const frame = await videoThumbnail(uri);
      if (!frame) return;
      const isWanted = () => !!find(getState());
      const posterPublicId = await uploadPosterFrame(frame, name, userId, { isWanted });
      dispatch(uploadsActions.setPoster({ chatKey: mediaKey, clientKey, posterPublicId }));
    } catch (error) {
      // An upload that is no longer wanted lands here too. The clip's own transfer then stops at
      // its first check.
      warnBg('clip.poster', error);
    }
  };
