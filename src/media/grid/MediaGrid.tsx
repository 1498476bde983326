import { memo } from 'react';
import { StyleSheet, View } from 'react-native';

import { useOpenMedia } from '@/media/viewer/openMedia';
import type { ChatKey } from '@/store/chatKey';
import { theme } from '@/ui/theme';
import { useStableFunctions } from '@/ui/useStableFunctions';

import type { MediaItem } from '../mediaItem';
import { isRenderable } from '../mediaItem';
import type { MediaGroupLayout } from './album/albumLayout';
import { arrangeMedia, cellKeys } from './arrangeMedia';
import { type MediaBox } from './mediaLayout';
import { MessageImage } from './MessageImage';
import { MessageVideo } from './MessageVideo';
import { MediaUploadOverlay } from '../uploads/UploadOverlay';

interface MediaGridProps {
  items: readonly MediaItem[];
  /** Of a single item. */
  singleBox?: MediaBox | null;
  /** Of several; without one they are shown as tiles. */
  groupBox?: MediaGroupLayout | null;
  /** What has no box gets no wider. */
  maxWidth?: number;
  /** It reaches the edges of its bubble, which has the corners. */
  flush?: boolean;
  onLongPress?: () => void;
  chatKey?: ChatKey;
  clientId?: string;
  /** Of a message that waits for its uploads: their keys, in the order of the items. */
  pendingClientKeys?: readonly string[];
}

/** The photos and videos of a message or a post. They open in the `MediaViewerHost` around them. */
export const MediaGrid = memo(function MediaGrid(props: MediaGridProps) {
  const { items, flush = false, chatKey, clientId, pendingClientKeys, onLongPress } = props;
  const openMedia = useOpenMedia();
  const { open, openMenu } = useStableFunctions({
    open: (index: number) => openMedia(items, index),
    openMenu: () => onLongPress?.(),
  });
  if (!items.some(isRenderable)) return null;

  const { kind, width, height, fit, cells } = arrangeMedia(items, props);
  const keys = cellKeys(items);
  return (
    <View style={[{ width, height }, kind === 'album' && !flush && styles.album]}>
      {cells.map(({ index, ...place }) => (
        <Media
          key={keys[index]}
          item={items[index]}
          index={index}
          count={kind === 'album' ? items.length : 1}
          {...place}
          flush={flush || kind === 'album'}
          fit={fit}
          chatKey={chatKey}
          clientId={clientId}
          clientKey={pendingClientKeys?.[index]}
          open={open}
          openMenu={openMenu}
        />
      ))}
    </View>
  );
});

interface MediaProps {
  item: MediaItem;
  index: number;
  /** Those that are named by their number. */
  count: number;
  x: number;
  y: number;
  width: number;
  height: number;
  flush: boolean;
  fit: 'cover' | 'contain';
  chatKey?: ChatKey;
  clientId?: string;
  clientKey?: string;
  open: (index: number) => void;
  openMenu: () => void;
}

const ROOM_FOR_TWO_BUTTONS = 96;

const labelOf = ({ item, index, count }: MediaProps) =>
  count > 1
    ? `Открыть ${item.type === 'image' ? 'фотографию' : 'видео'} ${index + 1} из ${count}`
    : undefined;

/** Nothing but its own changes draws it again. */
const Media = memo(function Media(props: MediaProps) {
  const { item, index, x, y, width, height, flush, fit, chatKey, clientKey, open, openMenu } =
    props;
  const place = { position: 'absolute', left: x, top: y, width, height } as const;
  const common = {
    flush,
    resizeMode: fit,
    accessibilityLabel: labelOf(props),
    onPress: () => open(index),
    onLongPress: openMenu,
    style: place,
  };
  if (!isRenderable(item)) return null;
  return (
    <>
      {item.type === 'image' ? (
        <MessageImage uri={item.url} localUri={item.localUri} {...common} />
      ) : (
        <MessageVideo
          uri={item.localUri ?? item.url}
          posterUri={item.imageUrl}
          localPosterUri={item.localPosterUri}
          chatKey={chatKey}
          clientKey={clientKey}
          {...common}
        />
      )}
      {clientKey && (
        <View style={[place, styles.overlay, !flush && styles.album]}>
          <MediaUploadOverlay
            chatKey={chatKey}
            clientId={props.clientId}
            clientKey={clientKey}
            isNarrow={width < ROOM_FOR_TWO_BUTTONS}
          />
        </View>
      )}
    </>
  );
});

const styles = StyleSheet.create({
  album: { borderRadius: theme.radius.md, overflow: 'hidden' },
  overlay: { pointerEvents: 'box-none' },
});
