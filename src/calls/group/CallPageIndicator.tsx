/*
 * Shows which page of a gallery is on screen, as dots or as text, with optional arrows on both
 * sides. For a screen reader the row is one adjustable element whose actions call the same
 * callbacks as the arrows. Pages count from 0 in the props and from 1 in what is shown or
 * announced. No state is kept here, so the parent has to pass the new page after a callback.
 */
import { StyleSheet, View } from 'react-native';

import { Icon, OverlayButton } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { PAGE_INDICATOR_HEIGHT, usesDots } from './arrangement/paging';

interface CallPageIndicatorProps {
  /** From 0. */
  page: number;
  pageCount: number;
  /**
   * May be called on the first page too: the accessibility actions, unlike the arrows, do not look
   * at the page. The same goes for onNext on the last one.
   */
  onPrevious: () => void;
  onNext: () => void;
  showArrows: boolean;
}

const PREVIOUS = 'Предыдущая страница';
const NEXT = 'Следующая страница';
/**
 * The platform knows an adjustable element's actions by the names increment and decrement, so
 * these must stay as they are; the labels are free to change.
 */
const ACTIONS = [
  { name: 'increment', label: NEXT },
  { name: 'decrement', label: PREVIOUS },
];

export function CallPageIndicator(props: CallPageIndicatorProps) {
  const { page, pageCount, onPrevious, onNext, showArrows } = props;
  if (pageCount <= 1) return null;
  // Page 0 of 3 gives "Страница 1 из 3", both for the accessibility label and for the pill.
  const place = `Страница ${page + 1} из ${pageCount}`;
  return (
    <View
      accessible
      role="slider"
      accessibilityLabel={place}
      aria-valuemin={1}
      aria-valuemax={pageCount}
      aria-valuenow={page + 1}
      accessibilityActions={ACTIONS}
      onAccessibilityAction={({ nativeEvent }) =>
        nativeEvent.actionName === 'increment' ? onNext() : onPrevious()
      }
      style={styles.row}
    >
      {showArrows && (
        <Arrow icon="chevron-left" label={PREVIOUS} disabled={page <= 0} onPress={onPrevious} />
      )}
      {usesDots(pageCount) ? (
        <Dots page={page} pageCount={pageCount} />
      ) : (
        <View style={styles.pill}>
          <Text variant="caption" color="onMedia">
            {place}
          </Text>
        </View>
      )}
      {showArrows && (
        <Arrow
          icon="chevron-right"
          label={NEXT}
          disabled={page >= pageCount - 1}
          onPress={onNext}
        />
      )}
    </View>
  );
}

interface ArrowProps {
  icon: 'chevron-left' | 'chevron-right';
  label: string;
  disabled: boolean;
  onPress: () => void;
}

/**
 * A size of 32 with a slop of 12 on each side makes 56 to touch.
 */
const Arrow = ({ icon, label, disabled, onPress }: ArrowProps) => (
  <OverlayButton
    label={label}
    size={32}
    hitSlop={12}
    disabled={disabled}
    onPress={onPress}
    style={disabled && styles.disabled}
  >
    <Icon name={icon} size={18} color="onMedia" />
  </OverlayButton>
);

/**
 * Hidden from screen readers, because the row around it already announces the page.
 */
const Dots = ({ page, pageCount }: { page: number; pageCount: number }) => (
  <View aria-hidden style={styles.dots}>
    {Array.from({ length: pageCount }, (_, i) => (
      <View key={i} style={[styles.dot, i === page && styles.current]} />
    ))}
  </View>
);

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 12,
    height: PAGE_INDICATOR_HEIGHT,
  },
  disabled: { opacity: 0.35 },
  pill: {
    paddingHorizontal: theme.space.md,
    paddingVertical: theme.space.xs,
    borderRadius: theme.radius.full,
    backgroundColor: theme.color.scrimControl,
  },
  dots: { flexDirection: 'row', gap: 4 },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: theme.color.onMediaTrack },
  current: { backgroundColor: theme.color.onMedia },
});
