/*
 * Draws the top of the sheet: a handle, a close button, the current album's title and the number
 * of picked items. The title doubles as the button that opens and closes the album list, but the
 * open state belongs to the parent, which passes it in and is only asked to toggle it. Title and
 * number are read from the picking session.
 */
import { StyleSheet, View } from 'react-native';
import Animated, { ZoomIn } from 'react-native-reanimated';

import { RECENT_ALBUM } from '@/media/gallery/library';
import { usePicking, type PickingSession } from '@/media/gallery/picking';
import { Pressable } from '@/platform/Pressable';
import { Icon, IconButton } from '@/ui/controls';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

interface SheetHeaderProps {
  picking: PickingSession;
  /** The gallery may be read. */
  hasAlbums: boolean;
  /**
   * Sets the direction of the arrow and the expanded state for screen readers; the latter is left
   * out while there is no access, as there is then nothing to expand.
   */
  isListOpen: boolean;
  onToggleList: () => void;
  onClose: () => void;
}

export function SheetHeader(props: SheetHeaderProps) {
  const { picking, hasAlbums, isListOpen, onToggleList, onClose } = props;
  const styles = useThemedStyles(createStyles);
  // Only the number is taken, so swapping one pick for another leaves the header as it was.
  const picked = usePicking(picking, ({ selection }) => selection.length);
  // Falls back to the recent album when the current id is not in the list, for instance while the
  // list is still empty, so there is a title from the first drawing on.
  const { title } = usePicking(
    picking,
    ({ albums, album }) => albums.find(({ id }) => id === album) ?? RECENT_ALBUM,
  );
  // Without access the title remains as plain text: the button is disabled and loses its arrow.
  // The count is mounted with the first pick, so it zooms in then; later picks change the number
  // in place, and at 0 it is removed.
  return (
    <View style={styles.header}>
      <View style={styles.handle} />
      <View style={styles.row}>
        <View style={styles.side}>
          <IconButton name="x" accessibilityLabel="Закрыть" onPress={onClose} />
        </View>
        <Pressable
          role="button"
          accessibilityLabel={title}
          aria-expanded={hasAlbums ? isListOpen : undefined}
          disabled={!hasAlbums}
          hitSlop={8}
          onPress={onToggleList}
          style={({ pressed }) => [styles.selector, pressed && styles.pressed]}
        >
          <Text variant="title" numberOfLines={1} style={styles.title}>
            {title}
          </Text>
          {hasAlbums && (
            <Icon name={isListOpen ? 'chevron-up' : 'chevron-down'} size={18} color="textMuted" />
          )}
        </Pressable>
        <View style={[styles.side, styles.end]}>
          {picked > 0 && (
            // A browser would show it going where the sheet was, too.
            <Animated.View entering={ZoomIn.duration(150)} style={styles.count}>
              <Text variant="caption" weight="semibold" color="onAccent" allowFontScaling={false}>
                {picked}
              </Text>
            </Animated.View>
          )}
        </View>
      </View>
    </View>
  );
}

/**
 * The count does not scale with the system's font size, since its height is fixed at 24. It widens
 * from 28 for longer numbers, within the 56 of its side.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    header: { paddingTop: space.sm },
    handle: {
      alignSelf: 'center',
      width: 36,
      height: 4,
      borderRadius: radius.full,
      backgroundColor: color.border,
    },
    row: { flexDirection: 'row', alignItems: 'center', height: 48, paddingHorizontal: space.sm },
    // Both as wide, so that the title stands in the middle.
    side: { width: 56 },
    end: { alignItems: 'flex-end', paddingRight: space.sm },
    selector: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: space.xs,
      minHeight: 40,
    },
    pressed: { opacity: 0.6 },
    title: { flexShrink: 1 },
    count: {
      minWidth: 28,
      height: 24,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: space.sm,
      borderRadius: radius.full,
      backgroundColor: color.accent,
    },
  });
