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
}

/** A video that can't be played yet shows its poster. */
export const ViewerPage = memo(function ViewerPage({ item, isActive }: ViewerPageProps) {
  const { localUri, localPosterUri } = item;
  if (item.type === 'image') return <Photo localUri={localUri} uri={item.url} />;

  const hasPicture = localPosterUri || item.imageUrl;
  const picture = hasPicture ? <Photo localUri={localPosterUri} uri={item.imageUrl} /> : null;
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

const Photo = (source: { localUri?: string; uri?: string | null }) => (
  <MediaPicture {...source} surface="preview" style={styles.photo} />
);

const styles = StyleSheet.create({
  photo: { ...StyleSheet.absoluteFill, width: '100%', height: '100%', objectFit: 'contain' },
  empty: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});
