/** One photo or video of the phone's library. */
export interface GalleryAsset {
  id: string;
  uri: string;
  kind: 'image' | 'video';
  /** 0 for photos. */
  durationMs: number;
  fileName?: string;
  width?: number;
  height?: number;
  /** What a small picture is made from, where that isn't the file itself. */
  thumbnailUri?: string;
}

export interface AssetPage {
  assets: GalleryAsset[];
  /** Where the next page begins; null after the last one. */
  endCursor: string | null;
}

export interface GalleryAlbum {
  /** Null stands for all that the library has. */
  id: string | null;
  title: string;
  /** 0 when there is none to show. */
  count: number;
}
