import { useSyncExternalStore } from 'react';

import type { ChatKey } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';

import { PreviewBar } from '../bars/PreviewBar';
import { useLinkPreview } from '../unfurl/useLinkPreview';
import { writtenText } from './linkChoice';
import { previewBarState, previewSwitch } from './previewSwitch';
import type { Writing } from './useWriting';

export interface LinkBarProps {
  chatKey: ChatKey;
  writing: Writing;
}

/** Lets the user leave out the card of the link that is being written. */
export function LinkBar({ chatKey, writing: { editing, link } }: LinkBarProps) {
  const choice = useSyncExternalStore(link.subscribe, link.get);
  const text = useAppSelector((state) => writtenText(state, chatKey, editing, choice));
  const { url, preview } = useLinkPreview(text);
  const bar = previewBarState(previewSwitch(text, editing, choice), preview !== null);
  if (!bar || !url || !preview) return null;
  return bar.off ? (
    <PreviewBar
      title="Превью ссылки выключено"
      preview={preview.title || url}
      icon="eye"
      cancelLabel="Показывать превью ссылки"
      onCancel={() => link.turnOn(url)}
    />
  ) : (
    <PreviewBar
      title={preview.siteName || 'Превью ссылки'}
      preview={preview.title || url}
      cancelLabel="Не показывать превью ссылки"
      onCancel={() => link.turnOff(url)}
    />
  );
}
