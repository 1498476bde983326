/*
 * Finds the first link of a text, has its preview fetched and reads the outcome from the store.
 * The absolute address is the key, so texts with the same link share one entry. The preview stays
 * null while loading, after an error and when only a site name was found.
 */
import { useEffect } from 'react';

import { decodeEntities } from '@/messages/decodeEntities';
import { firstLink, toExternalUrl } from '@/messages/text/links';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { fetchUnfurl } from './requests';
import type { PageFacts } from './slice';

interface FoundPreview {
  /** The first link as it is written. */
  raw: string | null;
  url: string | null;
  preview: PageFacts | null;
}

/** The name of the site alone makes no card. */
const isWorthShowing = ({ title, description, image }: PageFacts) =>
  Boolean(title || description || image);

export const useLinkPreview = (text: string): FoundPreview => {
  const dispatch = useAppDispatch();
  const raw = firstLink(decodeEntities(text));
  const url = raw && toExternalUrl(raw);
  const entry = useAppSelector(({ unfurl }) => (url ? unfurl.byUrl[url] : undefined));

  // Depends on the link, not the text, so edits around it dispatch nothing.
  useEffect(() => {
    if (raw) void dispatch(fetchUnfurl(raw));
  }, [dispatch, raw]);

  const preview = entry?.status === 'done' && isWorthShowing(entry.preview) ? entry.preview : null;
  return { raw, url, preview };
};
