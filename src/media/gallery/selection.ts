/** Picking several photos and videos: the ids in the order in which they were picked. */
import type { GalleryAsset } from '@/platform/gallery/gallery.types';
import type { Permission } from '@/platform/permission';

/** The number that the asset bears; 0 when it isn't picked. */
export const selectionIndex = (selection: readonly string[], id: string) =>
  selection.indexOf(id) + 1;

export const toggleSelection = (selection: readonly string[], id: string, max: number) => {
  if (selection.includes(id)) return selection.filter((other) => other !== id);
  return selection.length < max ? [...selection, id] : selection;
};

export const pruneSelection = (selection: readonly string[], present: ReadonlySet<string>) =>
  selection.filter((id) => present.has(id));

export type TileGesture = 'tap' | 'longPress' | 'ring';

/** A tap looks at the asset, until one has been picked. */
export const galleryTileAction = (picked: number, gesture: TileGesture, offersPreview: boolean) =>
  gesture === 'tap' && !picked && offersPreview ? 'preview' : 'toggle';

/** The list itself when the page brings nothing new, as when photos were taken since the page before. */
export const appendAssetPage = (
  list: readonly GalleryAsset[],
  page: readonly GalleryAsset[],
): readonly GalleryAsset[] => {
  const known = new Set(list.map(({ id }) => id));
  const added = page.filter(({ id }) => !known.has(id));
  return added.length ? [...list, ...added] : list;
};

/** What the user can do about the gallery's permission. */
export const galleryPermissionAction = (permission?: Permission) => {
  if (permission?.granted) return 'none';
  return permission?.canAskAgain === false ? 'settings' : 'request';
};
