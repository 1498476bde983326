import { useEffect, useSyncExternalStore } from 'react';

import { createListeners } from '@/lib/listeners';
import { warnBg } from '@/lib/warnBg';
import { fetchRecentAssets } from '@/platform/gallery/gallery';
import type { GalleryAlbum, GalleryAsset } from '@/platform/gallery/gallery.types';
import type { Permission } from '@/platform/permission';
import { untilLogout } from '@/store/sameSession';

import type { PickedAsset } from '../picked';
import { fetchAlbums, RECENT_ALBUM, resolveAssetForUpload } from './library';
import {
  appendAssetPage,
  galleryTileAction,
  pruneSelection,
  toggleSelection,
  type TileGesture,
} from './selection';
import { releaseOwnedCopy } from '../uploads/assets';

export const GALLERY_PAGE_SIZE = 60;
const FAILED = 'Не удалось прикрепить медиа';

interface Picking {
  albums: readonly GalleryAlbum[];
  album: GalleryAlbum['id'];
  assets: readonly GalleryAsset[];
  /** The album that they are from: another one may have been chosen already. */
  shownAlbum: GalleryAlbum['id'];
  /** Where the next page begins. */
  cursor: string | null;
  isLoading: boolean;
  isLoadingMore: boolean;
  /** In the order in which they were picked. */
  selection: readonly string[];
  isSending: boolean;
  /** The asset that is about to be shown in the preview. */
  resolving: string | null;
  error: string | null;
}

/** What a sheet that gave way to the preview comes back with. */
interface Left {
  state: Picking;
  offset: number;
}

const nothingSeen = () => ({
  albums: [RECENT_ALBUM],
  assets: [] as readonly GalleryAsset[],
  isSameSession: untilLogout(),
});

/** What the last sheet began with. The user's next one does so, too, until the library has answered. */
let lastSeen = nothingSeen();

/** Nothing when the promise fails. */
const attempt = async <T>(tag: string, promise: Promise<T>) => {
  try {
    return await promise;
  } catch (error) {
    warnBg(tag, error);
    return undefined;
  }
};

let sessions = 0;

/** Everything that the user does in the sheet from one opening to its end. */
export const createPicking = (caption: string, allowVideo: boolean, left?: Left) => {
  const { subscribe, tell } = createListeners();
  if (!lastSeen.isSameSession()) lastSeen = nothingSeen();
  let offset = left?.offset ?? 0;
  /** What it shows needn't be read again. */
  let isRead = left?.state.isLoading === false;
  let state: Picking = {
    albums: lastSeen.albums,
    album: null,
    assets: lastSeen.assets.filter(({ kind }) => allowVideo || kind === 'image'),
    shownAlbum: null,
    cursor: null,
    isLoading: false,
    isLoadingMore: false,
    selection: [],
    isSending: false,
    resolving: null,
    error: null,
    ...(left && { ...left.state, isLoadingMore: false, resolving: null }),
  };
  const change = (changes: Partial<Picking>) => {
    state = { ...state, ...changes };
    tell();
  };
  let isOver = false;
  /** Counts the albums read: pages of an earlier one are dropped when they come. */
  let reading = 0;
  /** The list asks once for each length: the end of what the last sheet left may be reached too early. */
  let isMoreWanted = false;

  /** Read anew, the list goes as far down as the ones `known` before, and as whatever is picked. */
  const readFirstPage = async (known = 0) => {
    const turn = ++reading;
    const { album, isLoadingMore } = state;
    isMoreWanted ||= isLoadingMore;
    change({ isLoading: true, isLoadingMore: false });
    const page = await attempt(
      'attachSheet.fetchRecent',
      fetchRecentAssets(Math.max(GALLERY_PAGE_SIZE, known), allowVideo, album),
    );
    if (turn !== reading) return;
    if (!page) {
      change({ isLoading: false });
      // From where it ended before.
      if (isMoreWanted) void readMore();
      return;
    }
    const { assets, endCursor: cursor } = page;
    const selection = pruneSelection(state.selection, new Set(assets.map(({ id }) => id)));
    if (known && cursor !== null && selection.length < state.selection.length) {
      return void readFirstPage(2 * assets.length);
    }
    change({ isLoading: false, assets, shownAlbum: album, cursor, selection });
    if (album === null) lastSeen = { ...lastSeen, assets: assets.slice(0, GALLERY_PAGE_SIZE) };
    if (isMoreWanted) void readMore();
  };

  const readMore = async () => {
    const { cursor, isLoading, isLoadingMore, album } = state;
    isMoreWanted = isLoading;
    if (cursor === null || isLoading || isLoadingMore) return;
    const turn = reading;
    change({ isLoadingMore: true });
    const page = await attempt(
      'attachSheet.fetchMore',
      fetchRecentAssets(GALLERY_PAGE_SIZE, allowVideo, album, cursor),
    );
    if (turn !== reading) return;
    change({
      isLoadingMore: false,
      ...(page && {
        assets: appendAssetPage(state.assets, page.assets),
        cursor: page.endCursor,
      }),
    });
  };

  const showAlbum = (album: GalleryAlbum['id']) => {
    if (album === state.album) return;
    change({ album, cursor: null });
    offset = 0;
    void readFirstPage();
  };

  const readAlbums = async (isWanted: () => boolean) => {
    const albums = await attempt('attachSheet.fetchAlbums', fetchAlbums());
    if (!albums || !isWanted()) return;
    lastSeen = { ...lastSeen, albums };
    change({ albums });
    if (!albums.some(({ id }) => id === state.album)) showAlbum(null);
  };

  const resolveSelection = async () => {
    const picked = state.selection.flatMap(
      (id) => state.assets.find((asset) => asset.id === id) ?? [],
    );
    const results = await Promise.allSettled(picked.map(resolveAssetForUpload));
    const resolved = results.flatMap((result) =>
      result.status === 'fulfilled' ? [result.value] : [],
    );
    const failures = results.length - resolved.length;
    if (failures) {
      warnBg('attachSheet.commit', new Error(`${failures} asset(s) failed to resolve`));
    }
    return resolved;
  };

  return {
    number: ++sessions,
    subscribe,
    get: () => state,
    caption: () => caption,
    type: (text: string) => void (caption = text),
    /** How far the grid is scrolled. */
    offset: () => offset,
    scrolled: (to: number) => void (offset = to),
    left: (): Left => ({ state, offset }),

    /** Reads the gallery, now that it may be read. Returns how to stop that. */
    read(withVideos: boolean) {
      allowVideo = withVideos;
      let isWanted = true;
      if (!isRead) void readFirstPage(state.assets.length);
      isRead = false;
      void readAlbums(() => isWanted);
      return () => {
        isWanted = false;
        reading++;
      };
    },

    showAlbum,
    readMore,

    /** Returns what is to be shown in the preview, if that is what the gesture asks for and the asset can be had. */
    async touch(
      id: string,
      gesture: TileGesture,
      room: number,
      offersPreview: boolean,
    ): Promise<PickedAsset | undefined> {
      const { selection, assets, resolving } = state;
      change({ error: null });
      if (galleryTileAction(selection.length, gesture, offersPreview) === 'toggle') {
        change({ selection: toggleSelection(selection, id, room) });
        return undefined;
      }
      const asset = assets.find((other) => other.id === id);
      if (resolving || !asset) return undefined;
      change({ resolving: id });
      const picked = await attempt('attachSheet.preview', resolveAssetForUpload(asset));
      if (isOver) return void (picked && releaseOwnedCopy(picked));
      change({ resolving: null, error: picked ? null : FAILED });
      return picked;
    },

    /** Returns what is to be sent: as much of the selection as can be had. */
    async send(): Promise<PickedAsset[] | undefined> {
      if (!state.selection.length || state.isSending) return undefined;
      change({ isSending: true, error: null });
      const picked = await resolveSelection();
      if (isOver) return void picked.forEach(releaseOwnedCopy);
      change({ isSending: false, error: picked.length ? null : FAILED });
      return picked.length ? picked : undefined;
    },

    /** The sheet is closing: what comes late is for nobody. */
    end() {
      isOver = true;
      reading++;
    },
  };
};

export type PickingSession = ReturnType<typeof createPicking>;

export const usePicking = <T>(picking: PickingSession, select: (state: Picking) => T) =>
  useSyncExternalStore(picking.subscribe, () => select(picking.get()));

/** Reads the gallery as long as it may be read. */
export const useReading = (
  picking: PickingSession,
  permission: Permission | undefined,
  allowVideo: boolean,
) => {
  // Each look at a limited access may mean other photos.
  const access = permission?.accessPrivileges === 'limited' ? permission : permission?.granted;
  useEffect(() => (access ? picking.read(allowVideo) : undefined), [picking, access, allowVideo]);
};
