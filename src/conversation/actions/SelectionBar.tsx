import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { StyleSheet, View } from 'react-native';

import { onEscape } from '@/platform/hardwareBack';
import { IconButton } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import type { MessageActions } from './useMessageActions';
import { BarFrame } from '../bars/BarFrame';

/** Stands under the header while messages are selected. */
export function SelectionBar({ actions }: { actions: MessageActions }) {
  const { selectedIds, selection } = actions;
  // Not under another screen, which the key is for.
  const isHeard = useIsFocused();
  const clear = useEffectEvent(() => selection.clear());
  useEffect(() => (isHeard ? onEscape(() => clear()) : undefined), [isHeard]);
  return (
    <BarFrame>
      <IconButton
        name="x"
        accessibilityLabel="Отменить выбор"
        onPress={selection.clear}
        style={styles.start}
      />
      <Text variant="title" style={styles.count}>
        {selectedIds.length}
      </Text>
      <View style={styles.buttons}>
        <IconButton
          name="copy"
          accessibilityLabel="Копировать выбранное"
          onPress={selection.copy}
        />
        <IconButton
          name="share"
          accessibilityLabel="Переслать выбранное"
          onPress={selection.forward}
        />
        {selection.mayRemove && (
          <IconButton
            name="trash-2"
            color="danger"
            accessibilityLabel="Удалить выбранное"
            onPress={selection.remove}
          />
        )}
      </View>
    </BarFrame>
  );
}

// The glyphs, not their touch areas, line up with the bar's margins.
const styles = StyleSheet.create({
  start: { marginLeft: -9 },
  count: { flex: 1, fontVariant: ['tabular-nums'] },
  buttons: { flexDirection: 'row', gap: theme.space.sm, marginRight: -9 },
});
