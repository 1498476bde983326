/*
 * Chooses what one page shows: a photo, a player, a video's poster, or an icon if there is nothing
 * else. The poster is made before the choice because it serves twice: VideoPage covers its loading
 * with it, and without an address it is the page itself.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';

import { Ionicon } from '@/ui/controls';

import type { MediaItem } from '../mediaItem';
import { VideoPage } from './VideoPage';
import { MediaPicture } from '../MediaPicture';

interface ViewerPageProps {
  item: MediaItem;
  /** It is the page in view. */
  isActive: boolean;
  /**
   * Reaches photos only; a poster is drawn without it.
   */
  isEnlarged: boolean;
}

/** A video that can't be played yet shows its poster. */
export const ViewerPage = memo(function ViewerPage(props: ViewerPageProps) {
  const { item, isActive, isEnlarged } = props;
  const { localUri, localPosterUri } = item;
  if (item.type === 'image') {
    return <Photo localUri={localUri} uri={item.url} isEnlarged={isEnlarged} />;
  }

  const hasPicture = localPosterUri || item.imageUrl;
  const picture = hasPicture ? <Photo localUri={localPosterUri} uri={item.imageUrl} /> : null;
  // The order matters: VideoPage starts with the first address and goes on to the next when one
  // fails.
  const addresses = [localUri, item.url].filter((address) => address != null);
  if (addresses.length) {
    return <VideoPage addresses={addresses} poster={picture} isActive={isActive} />;
  }
  return (
    picture ?? (
      <View style={styles.empty}>
        <Ionicon name="videocam" size={48} color="onMedia" />
      </View>
    )
  );
});

const Photo = (props: { localUri?: string; uri?: string | null; isEnlarged?: boolean }) => (
  <MediaPicture {...props} surface="preview" style={styles.photo} />
);

const styles = StyleSheet.create({
  photo: { ...StyleSheet.absoluteFill, width: '100%', height: '100%', objectFit: 'contain' },
  empty: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});
