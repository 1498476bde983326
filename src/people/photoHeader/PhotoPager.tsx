/*
 * Lays photos side by side in a horizontal scroller that moves page by page. The parent holds the
 * current page: scrolling reports the nearest one through onPage, and the page that comes back
 * decides which pictures are mounted, so ignoring onPage would leave later places blank.
 */
import { useLayoutEffect, useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { clamp } from '@/lib/numbers';
import { MediaPicture } from '@/media/MediaPicture';

interface PhotoPagerProps {
  uris: readonly string[];
  width: number;
  height: number;
  page: number;
  onPage: (page: number) => void;
  /** Sideways swipes are for others, and no more than the one photo is needed. */
  isLocked: boolean;
}

export function PhotoPager(props: PhotoPagerProps) {
  const { uris, width, height, page, onPage, isLocked } = props;
  const scroller = useRef<ScrollView>(null);

  const last = Math.max(0, uris.length - 1);
  // Runs after every render, so the early return is what keeps it from looping. If two photos are
  // left while page is 4, it jumps to 1 * width and reports 1, and the next render passes.
  useLayoutEffect(() => {
    if (page <= last) return;
    scroller.current?.scrollTo({ x: last * width, animated: false });
    onPage(last);
  });

  const size = { width, height };
  return (
    <ScrollView
      ref={scroller}
      horizontal
      pagingEnabled
      scrollEnabled={!isLocked && last > 0}
      showsHorizontalScrollIndicator={false}
      overScrollMode="never"
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) =>
        onPage(clamp(Math.round(nativeEvent.contentOffset.x / width), 0, last))
      }
      style={[styles.pager, size]}
    >
      {uris.map((uri, place) => (
        // A browser would go along with a page that gets another place.
        <View key={place} style={size}>
          {Math.abs(place - page) <= (isLocked ? 0 : 1) && (
            <MediaPicture uri={uri} surface="avatar" style={size} />
          )}
        </View>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({ pager: { flexGrow: 0, alignSelf: 'center' } });
