import { useEffectEvent, useImperativeHandle, useLayoutEffect, useRef, type Ref } from 'react';
import { ScrollView, StyleSheet, View, type ViewStyle } from 'react-native';

import { clamp } from '@/lib/numbers';
import { MediaPicture } from '@/media/MediaPicture';

export interface Pager {
  /** At once. */
  turnTo: (page: number) => void;
}

interface PhotoPagerProps {
  uris: readonly string[];
  width: number;
  height: number;
  page: number;
  onPage: (page: number) => void;
  /** Sideways swipes are for others, and no more than the one photo is needed. */
  isLocked: boolean;
  ref: Ref<Pager>;
}

export function PhotoPager(props: PhotoPagerProps) {
  const { uris, width, height, page, onPage, isLocked, ref } = props;
  const scroller = useRef<ScrollView>(null);
  const turnTo = (to: number) => scroller.current?.scrollTo({ x: to * width, animated: false });
  useImperativeHandle(ref, () => ({ turnTo }));

  const last = Math.max(0, uris.length - 1);
  // A browser goes along with the photo that it shows when that one gets another place.
  const stay = useEffectEvent(() => {
    const to = Math.min(page, last);
    turnTo(to);
    if (to !== page) onPage(to);
  });
  useLayoutEffect(() => stay(), [uris]);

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
        <View key={uri} style={[size, onePage]}>
          {Math.abs(place - page) <= (isLocked ? 0 : 1) && (
            <MediaPicture uri={uri} surface="avatar" style={size} />
          )}
        </View>
      ))}
    </ScrollView>
  );
}

// In a browser a swift swipe would run past several.
const onePage = { scrollSnapStop: 'always' } as ViewStyle;

const styles = StyleSheet.create({ pager: { flexGrow: 0, alignSelf: 'center' } });
