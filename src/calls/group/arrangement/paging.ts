/** Which participants one sees at a time when they don't fit on one page. */

const PAGE_DOTS_MAX = 5;
export const PAGE_INDICATOR_HEIGHT = 36;

export interface CallPaging {
  page: number;
  pageCount: number;
  /** Those on the page. */
  ids: string[];
  hasPrevious: boolean;
  hasNext: boolean;
}

export const usesDots = (pageCount: number) => pageCount <= PAGE_DOTS_MAX;

const pageCountFor = (count: number, pageSize: number) =>
  count <= 0 || pageSize <= 0 ? 0 : Math.ceil(count / pageSize);

interface PagingInput {
  ids: string[];
  pageSize: number;
  /** May lie beyond the last one after people have left. */
  page: number;
}

export const resolvePaging = (wanted: PagingInput): CallPaging => {
  const pageSize = Math.floor(wanted.pageSize);
  const pageCount = pageCountFor(wanted.ids.length, pageSize);
  if (!pageCount) return { page: 0, pageCount, ids: [], hasPrevious: false, hasNext: false };
  const page = Math.min(Math.max(0, Math.floor(wanted.page)), pageCount - 1);
  const ids = wanted.ids.slice(page * pageSize, (page + 1) * pageSize);
  return { page, pageCount, ids, hasPrevious: page > 0, hasNext: page < pageCount - 1 };
};

export const pageOf = (ids: string[], id: string, pageSize: number) => {
  const size = Math.floor(pageSize);
  const place = ids.indexOf(id);
  return size <= 0 || place < 0 ? null : Math.floor(place / size);
};

/** Whoever speaks while the user looks at another page. */
export const offscreenSpeaker = (
  shownIds: string[],
  speakerId: string | null,
  ownId: string | null = null,
) => (speakerId === null || speakerId === ownId || shownIds.includes(speakerId) ? null : speakerId);
