import { useRef } from 'react';

import { markPlace } from '@/navigation/place';
import { useAppDispatch } from '@/store/hooks';
import { useActionSheet } from '@/ui/sheet';
import { useCopyToast } from '@/ui/useCopyToast';

import { getShareLink, shareLink, userLink } from './links';

interface Target {
  kind: 'user' | 'channel';
  id: number;
  handle?: string | null;
  name: string;
  /** Serves when the server gives no link. */
  fallback?: string;
}

/** Passes a profile or channel on. What has no handle gets a link from the server, which is asked once. */
export const useLinkTo = ({ kind, id, handle, name, fallback }: Target) => {
  const dispatch = useAppDispatch();
  const showSheet = useActionSheet();
  const copy = useCopyToast();
  const fetched = useRef<string>(null);

  const withLink = async (passOn: (url: string) => Promise<void>) => {
    if (handle) return passOn(userLink(handle));
    const isStillHere = markPlace();
    fetched.current ??= await dispatch(getShareLink(kind, id));
    if (!isStillHere()) return;
    const link = fetched.current ?? fallback;
    if (link) await passOn(link);
    else showSheet('Не удалось получить ссылку');
  };

  return {
    copyLink: () => withLink((url) => copy(url, 'Ссылка скопирована')),
    share: () =>
      withLink(async (url) => {
        if ((await shareLink(url, name)) === 'error') showSheet('Не удалось поделиться');
      }),
    copyHandle: () => copy(`@${handle}`, 'Имя скопировано'),
  };
};
