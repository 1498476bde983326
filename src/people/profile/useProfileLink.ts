/*
 * Copies or shares the link to a profile. Both ways go through `withLink`, which first finds the
 * address, built on the spot from a handle or fetched from the server, and then hands it to the
 * action.
 */
import { useRef } from 'react';

import { markPlace } from '@/navigation/place';
import { getShareLink, shareLink, userLink } from '@/people/links';
import { useCopyToast } from '@/people/useCopyToast';
import { useAppDispatch } from '@/store/hooks';
import { useActionSheet } from '@/ui/sheet';

/** Passes a person's profile on. Whoever has no handle gets a link from the server, which is asked once. */
export const useProfileLink = (userId: number, handle: string | null, name: string) => {
  const dispatch = useAppDispatch();
  const showSheet = useActionSheet();
  const copy = useCopyToast();
  const fetched = useRef<string>(null);

  const withLink = async (passOn: (url: string) => Promise<void>) => {
    if (handle) return passOn(userLink(handle));
    // Taken before the wait: whoever has moved on by the time the link arrives gets neither a copy
    // nor a sheet. The link is kept all the same.
    const isStillHere = markPlace();
    // Without a link the ref stays empty, so the next press asks again.
    fetched.current ??= await dispatch(getShareLink('user', userId));
    if (!isStillHere()) return;
    if (fetched.current) await passOn(fetched.current);
    else showSheet('Не удалось получить ссылку');
  };

  return {
    copyLink: () => withLink((url) => copy(url, 'Ссылка скопирована')),
    share: () =>
      withLink(async (url) => {
        // Results other than 'error' pass without a message.
        if ((await shareLink(url, name)) === 'error') showSheet('Не удалось поделиться');
      }),
    copyHandle: () => copy(`@${handle}`, 'Имя скопировано'),
  };
};
