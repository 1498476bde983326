/*
 * Shows a bar for the link in the draft once its preview has been found, and lets the user switch
 * the card off and on again. The slice keeps the choice, and previewBarState turns it into what
 * the bar shows, so the bar stays after switching off and offers the way back.
 */
import { useMemo } from 'react';

import { useLinkPreview } from '@/bubble/linkPreview/useLinkPreview';
import type { ChatKey } from '@/store/chatKey';
import { useAppDispatch, useAppSelector } from '@/store/hooks';

import { previewBarState, selectPreviewSwitch } from './previewSwitch';
import { writingActions } from './slice';
import { BarSlot, PreviewBar } from '../bars/PreviewBar';

/** Lets the user leave out the card of the link that is being written. */
export function LinkBar({ chatKey }: { chatKey: ChatKey }) {
  const dispatch = useAppDispatch();
  const state = useAppSelector(useMemo(() => selectPreviewSwitch(chatKey), [chatKey]));
  const { url, preview } = useLinkPreview(state.url ?? '');
  const bar = previewBarState(state, preview !== null);
  return (
    <BarSlot>
      {bar && url && preview && (
        <PreviewBar
          title={bar.off ? 'Превью ссылки выключено' : preview.siteName || 'Превью ссылки'}
          preview={preview.title || url}
          icon={bar.off ? 'eye' : undefined}
          cancelLabel={bar.off ? 'Показывать превью ссылки' : 'Не показывать превью ссылки'}
          onCancel={() => {
            // The choice carries the url it was made for, so it is tied to this link and not to
            // the chat as a whole.
            const choice = bar.off ? { turnedOnFor: url } : { turnedOffFor: url };
            dispatch(writingActions.linkChosen({ chatKey, ...choice }));
          }}
        />
      )}
    </BarSlot>
  );
}
