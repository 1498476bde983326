import { useMemo, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Animated, { type CSSTransitionProperties } from 'react-native-reanimated';
import { shallowEqual } from 'react-redux';

import { selectChatUploads } from '@/media/uploads/selectors';
import { useAppSelector } from '@/store/hooks';
import type { RootState } from '@/store/types';
import { Folding } from '@/ui/layout/Folding';
import { useJustOpened } from '@/ui/layout/JustOpened';
import { theme } from '@/ui/theme';
import { useLeaving } from '@/ui/useLeaving';

import { MediaTile, TILE_SIDE } from './MediaTile';

/** Each tile follows its own item: the progress of one draws none of the others. */
const selectKeys = (mediaKey?: string) => {
  const selectStaged = selectChatUploads(mediaKey);
  return (state: RootState) => selectStaged(state).map(({ clientKey }) => clientKey);
};

const itself = (clientKey: string) => clientKey;

interface ComposerMediaBarProps {
  /** None while nothing can be attached. */
  mediaKey?: string;
  isHidden: boolean;
}

/** What goes with the next message, or with the message being edited, while it is uploaded. */
export function ComposerMediaBar({ mediaKey = '', isHidden }: ComposerMediaBarProps) {
  const clientKeys = useAppSelector(
    useMemo(() => selectKeys(mediaKey), [mediaKey]),
    shallowEqual,
  );
  const [last, setLast] = useState({ mediaKey, clientKeys });
  // The last ones stay to be seen while the bar folds away.
  if (clientKeys.length && clientKeys !== last.clientKeys) setLast({ mediaKey, clientKeys });
  const { rows, leaving } = useLeaving(last.clientKeys, itself, LEAVE_MS);
  // When one is taken out, the next one comes under the finger.
  const justMoved = useJustOpened(clientKeys.length);
  const scroll = useRef<ScrollView>(null);
  const width = useRef(0);

  const showNewest = (next: number) => {
    if (next > width.current) scroll.current?.scrollToEnd({ animated: width.current > 0 });
    width.current = next;
  };
  return (
    <Folding open={clientKeys.length > 0 && !isHidden}>
      <View {...justMoved}>
        <ScrollView
          ref={scroll}
          horizontal
          keyboardShouldPersistTaps="always"
          showsHorizontalScrollIndicator={false}
          onContentSizeChange={showNewest}
          contentContainerStyle={styles.tiles}
        >
          {rows.map((clientKey) => (
            <Animated.View
              key={clientKey}
              style={[styles.place, leaves, leaving.has(clientKey) && styles.left]}
            >
              <MediaTile mediaKey={last.mediaKey} clientKey={clientKey} />
            </Animated.View>
          ))}
        </ScrollView>
      </View>
    </Folding>
  );
}

const LEAVE_MS = 180;
const leaves = {
  transitionProperty: ['width', 'opacity'],
  transitionDuration: LEAVE_MS,
} satisfies CSSTransitionProperties;

const GAP = theme.space.sm;

const styles = StyleSheet.create({
  tiles: { paddingLeft: GAP, paddingTop: GAP },
  place: { width: TILE_SIDE + GAP, opacity: 1 },
  left: { width: 0, opacity: 0, pointerEvents: 'none' },
});
