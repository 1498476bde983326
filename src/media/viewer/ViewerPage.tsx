import { memo } from 'react';
import { StyleSheet, View } from 'react-native';

import { Ionicon } from '@/ui/controls';

import { VideoPage } from './VideoPage';
import type { MediaItem } from '../grid/mediaLayout';
import { MediaPicture } from '../grid/MediaPicture';

interface ViewerPageProps {
  item: MediaItem;
  /** It is the page in view. */
  isActive: boolean;
}

/** A video that can't be played yet shows its poster. */
export const ViewerPage = memo(function ViewerPage({ item, isActive }: ViewerPageProps) {
  const own = 'localUri' in item ? item.localUri : undefined;
  if (item.type === 'image') return <Photo localUri={own} uri={item.url} />;

  const poster = 'localPosterUri' in item ? item.localPosterUri : undefined;
  const picture = poster || item.imageUrl ? <Photo localUri={poster} uri={item.imageUrl} /> : null;
  const addresses = [own, item.url].filter((address) => address != null);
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
