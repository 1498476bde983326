import { useOpenMedia } from '@/media/viewer/openMedia';
import { chatKey } from '@/store/chatKey';
import { useStableFunctions } from '@/ui/useStableFunctions';

import { LinkRow } from './LinkRow';
import { More, Nothing } from './ListEnd';
import { PicturesRow } from './PicturesRow';
import { MEDIA_PAGE, type MediaChat } from './requests';
import {
  inThrees,
  linksOf,
  mediaRows,
  picturesOf,
  placeInGrid,
  voicesOf,
  type MediaList,
} from './rows';
import type { ChatMediaCategory } from './tabs';
import { useChatMedia } from './useChatMedia';
import { VoiceRow } from './VoiceRow';

interface ChatMediaListOptions extends MediaChat {
  /** Null: nothing is loaded, and the list is empty. */
  category: ChatMediaCategory | null;
  /** Of the column; 0 as long as it isn't known. */
  width: number;
}

/**
 * The rows of the open tab, for the list of a profile's header. Photos open in the `MediaViewerHost` around
 * the profile.
 */
export const useChatMediaList = (options: ChatMediaListOptions): MediaList => {
  const { chatId, chatType, category, width } = options;
  const { items, isLoading, hasMore, isDry, loadMore } = useChatMedia(options, category);
  const openMedia = useOpenMedia();
  const pictures = category === 'media' ? picturesOf(items) : [];
  const { open } = useStableFunctions({ open: (index: number) => openMedia(pictures, index) });
  if (!category || !width) return mediaRows([]);

  const frameOf = (at: number, count: number) => ({
    width,
    isFirst: at === 0,
    isLast: at === count - 1,
  });
  const rowsOf = {
    media: () =>
      inThrees(pictures).map(({ first, cells }) => (
        <PicturesRow key={first} first={first} cells={cells} width={width} open={open} />
      )),
    voice: () =>
      voicesOf(items).map((voice, at, { length }) => (
        <VoiceRow
          key={at}
          {...voice}
          chatKey={chatKey(chatId, chatType)}
          {...frameOf(at, length)}
        />
      )),
    links: () =>
      linksOf(items).map((link, at, { length }) => (
        <LinkRow key={at} {...link} {...frameOf(at, length)} />
      )),
  };
  const rows = rowsOf[category]().map((element, at) => ({ key: `${category} ${at}`, element }));
  const more = hasMore ? loadMore : undefined;
  return {
    ...mediaRows(rows),
    placeOf: category === 'media' ? placeInGrid(width) : undefined,
    empty: <Nothing category={category} isLoading={isLoading} onMore={more} />,
    // Whoever scrolls through a long list needn't press. Where little is found the user decides.
    onNearEnd: items.length >= MEDIA_PAGE && !isDry ? more : undefined,
    footer: rows.length ? <More isLoading={isLoading} onPress={more} /> : undefined,
  };
};
