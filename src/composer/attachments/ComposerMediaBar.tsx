import { useMemo, useRef, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { shallowEqual } from 'react-redux';

import { selectChatUploads } from '@/media/uploads/selectors';
import { useAppSelector } from '@/store/hooks';
import type { RootState } from '@/store/types';
import { Folding } from '@/ui/layout/Folding';
import { theme } from '@/ui/theme';

import { MediaTile } from './MediaTile';

/** Each tile follows its own item: the progress of one draws none of the others. */
const selectKeys = (mediaKey: string) => {
  const selectStaged = selectChatUploads(mediaKey);
  return (state: RootState) => selectStaged(state).map(({ clientKey }) => clientKey);
};

interface ComposerMediaBarProps {
  mediaKey: string;
  isHidden: boolean;
}

/** What goes with the next message, or with the message being edited, while it is uploaded. */
export function ComposerMediaBar({ mediaKey, isHidden }: ComposerMediaBarProps) {
  const clientKeys = useAppSelector(
    useMemo(() => selectKeys(mediaKey), [mediaKey]),
    shallowEqual,
  );
  const [last, setLast] = useState(clientKeys);
  // The last ones stay to be seen while the bar folds away.
  if (clientKeys.length && clientKeys !== last) setLast(clientKeys);
  const scroll = useRef<ScrollView>(null);
  const width = useRef(0);

  const showNewest = (next: number) => {
    if (next > width.current) scroll.current?.scrollToEnd({ animated: width.current > 0 });
    width.current = next;
  };
  return (
    <Folding open={clientKeys.length > 0 && !isHidden}>
      <ScrollView
        ref={scroll}
        horizontal
        keyboardShouldPersistTaps="always"
        showsHorizontalScrollIndicator={false}
        onContentSizeChange={showNewest}
        contentContainerStyle={styles.tiles}
      >
        {last.map((clientKey) => (
          <MediaTile key={clientKey} mediaKey={mediaKey} clientKey={clientKey} />
        ))}
      </ScrollView>
    </Folding>
  );
}

const styles = StyleSheet.create({
  tiles: { gap: theme.space.sm, paddingHorizontal: theme.space.sm, paddingTop: theme.space.sm },
});
