import { useSyncExternalStore } from 'react';

import type { PageFacts } from '@/bubble/linkPreview/slice';
import { useLinkPreview } from '@/bubble/linkPreview/useLinkPreview';
import type { ChatKey } from '@/store/chatKey';
import { useAppSelector } from '@/store/hooks';

import { writtenText } from './linkChoice';
import { previewBarState, previewSwitch } from './previewSwitch';
import type { Writing } from './useWriting';
import { BarSlot } from '../bars/BarSlot';
import { PreviewBar } from '../bars/PreviewBar';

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
  return (
    <BarSlot>
      {bar && url && preview && (
        <CardSwitch url={url} preview={preview} link={link} off={bar.off} />
      )}
    </BarSlot>
  );
}

interface CardSwitchProps extends Pick<Writing, 'link'> {
  url: string;
  preview: PageFacts;
  /** The message goes without its card. */
  off: boolean;
}

const CardSwitch = ({ url, preview, link, off }: CardSwitchProps) =>
  off ? (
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
