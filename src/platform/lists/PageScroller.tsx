import { useEffect, useEffectEvent, useRef, useState, type ReactNode } from 'react';
import { ScrollView, StyleSheet, View, type NativeScrollEvent } from 'react-native';

export interface PageScrollerProps {
  count: number;
  /** Where it rests. Scrolling changes it, nobody else. */
  page: number;
  /** Every page is as wide as the window. */
  pageWidth: number;
  /** Those that are drawn now. */
  drawn: readonly number[];
  renderPage: (page: number) => ReactNode;
  isLocked: boolean;
  /** This page now fills the larger part. */
  onPass: (page: number) => void;
  /** It has come to rest. */
  onSettle: (page: number) => void;
}

/** Pages side by side. However many there are, only those that are drawn cost anything. */
export function PageScroller(props: PageScrollerProps) {
  const { count, page, pageWidth, drawn, renderPage, isLocked, onPass, onSettle } = props;
  const scroller = useRef<ScrollView>(null);
  const [start] = useState({ x: page * pageWidth, y: 0 });
  const pageAt = ({ contentOffset }: NativeScrollEvent) => Math.round(contentOffset.x / pageWidth);

  const stay = useEffectEvent(() =>
    scroller.current?.scrollTo({ x: page * pageWidth, animated: false }),
  );
  useEffect(() => stay(), [pageWidth]);

  return (
    <ScrollView
      ref={scroller}
      horizontal
      pagingEnabled
      scrollEnabled={!isLocked}
      showsHorizontalScrollIndicator={false}
      overScrollMode="never"
      contentOffset={start}
      contentContainerStyle={{ width: count * pageWidth }}
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => onPass(pageAt(nativeEvent))}
      onMomentumScrollEnd={({ nativeEvent }) => onSettle(pageAt(nativeEvent))}
    >
      {drawn.map((one) => (
        <View key={one} style={[styles.page, { left: one * pageWidth, width: pageWidth }]}>
          {renderPage(one)}
        </View>
      ))}
    </ScrollView>
  );
}

const styles = StyleSheet.create({ page: { position: 'absolute', top: 0, bottom: 0 } });
