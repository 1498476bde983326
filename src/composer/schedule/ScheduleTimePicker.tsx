/*
 * Draws a panel in which a day, an hour and a minute are set with three wheels or a preset chip,
 * and reports the result in Unix seconds. The choice, the presets and the error live in
 * useSendTime: wheels and chips only pass changes to it, and the new choice comes back as wheel
 * positions and as the time on the button. A chip sends nothing by itself, it only turns the
 * wheels. The button has the time checked first, and a refused one leaves the panel open with an
 * error text.
 */
import { ScrollView, StyleSheet, View } from 'react-native';

import { scheduleErrorText } from '@/messages/scheduled/rules';
import { Pressable } from '@/platform/Pressable';
import { useWindowSize } from '@/platform/windowSize';
import { Button } from '@/ui/controls/Button';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { useSendTime } from './useSendTime';
import { ROW_HEIGHT } from './wheel';
import { WheelColumn } from './WheelColumn';

interface ScheduleTimePickerProps {
  /** Unix seconds, like what it reports. */
  initial?: number;
  title?: string;
  confirmLabel?: string;
  /**
   * Called only with a time that has passed the check in useSendTime.
   */
  onConfirm: (scheduleDate: number) => void;
  onCancel: () => void;
}

/**
 * Counts from zero, so that a label's index is also its value: index 7 reads '07'. Wheels depends
 * on this when it passes an index on as the hour or the minute.
 */
const twoDigits = (count: number) =>
  Array.from({ length: count }, (_, i) => String(i).padStart(2, '0'));

const HOURS = twoDigits(24);
const MINUTES = twoDigits(60);

/** Asks for the moment at which a message is to be sent. */
export function ScheduleTimePicker({
  initial,
  title = 'Отправить позже',
  confirmLabel = 'Отправить',
  onConfirm,
  onCancel,
}: ScheduleTimePickerProps) {
  const styles = useThemedStyles(createStyles);
  // Both sizes count: a window of 844 by 390 gets the wheels beside the rest, while one of 400 by
  // 450 is low but not wide and keeps them in the column.
  const { width, height } = useWindowSize();
  /** A phone on its side has room for the wheels only beside the rest. */
  const isLow = height < 500 && width > height;
  // Held here and not in Wheels, which is mounted anew in its other place when isLow changes and
  // would lose the choice. A later change of initial has no effect, as it is read on the first
  // render only.
  const time = useSendTime(initial);
  const confirm = () => {
    // Null stands for a refused time. The hook has set its error by then, and the next render
    // shows it above the button.
    const scheduleDate = time.confirm();
    if (scheduleDate) onConfirm(scheduleDate);
  };

  return (
    <View style={styles.panel}>
      <View style={styles.column}>
        <View style={styles.header}>
          <Pressable
            role="button"
            accessibilityLabel="Отмена"
            hitSlop={8}
            onPress={onCancel}
            style={({ pressed }) => pressed && styles.pressed}
          >
            <Text color="accent">Отмена</Text>
          </Pressable>
          <Text weight="semibold" numberOfLines={1} style={styles.title}>
            {title}
          </Text>
          {/* As wide as the other side, which keeps the title in the middle while there is room. */}
          <Text aria-hidden numberOfLines={1} style={styles.balance}>
            Отмена
          </Text>
        </View>
        <ScrollView
          horizontal
          keyboardShouldPersistTaps="always"
          showsHorizontalScrollIndicator={false}
          style={styles.strip}
          contentContainerStyle={styles.presets}
        >
          {time.presets.map(({ label, scheduleDate }) => (
            <Pressable
              key={label}
              role="button"
              accessibilityLabel={label}
              onPress={() => time.choosePreset(scheduleDate)}
              style={({ pressed }) => [styles.preset, pressed && styles.pressed]}
            >
              <Text variant="preview">{label}</Text>
            </Pressable>
          ))}
        </ScrollView>
        {!isLow && <Wheels time={time} />}
        {time.error && (
          <Text variant="caption" color="danger" role="alert" style={styles.error}>
            {scheduleErrorText(time.error)}
          </Text>
        )}
        <Button label={`${confirmLabel} · ${time.label}`} onPress={confirm} />
      </View>
      {isLow && (
        <View style={styles.beside}>
          <Wheels time={time} />
        </View>
      )}
    </View>
  );
}

/**
 * Each wheel reports only its own part, which choose merges into the rest: turning the hour leaves
 * the day and the minute alone. The day is an index into days, where 0 is today. The band comes
 * before the wheels so that the rows are drawn over it.
 */
function Wheels({ time: { days, choice, choose } }: { time: ReturnType<typeof useSendTime> }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.wheels}>
      <View style={styles.band} />
      <WheelColumn
        labels={days.map(({ label }) => label)}
        index={choice.day}
        onIndexChange={(day) => choose({ day })}
        accessibilityLabel="День отправки"
        flex={2}
      />
      <WheelColumn
        labels={HOURS}
        index={choice.hour}
        onIndexChange={(hour) => choose({ hour })}
        accessibilityLabel="Час отправки"
        flex={1}
      />
      <WheelColumn
        labels={MINUTES}
        index={choice.minute}
        onIndexChange={(minute) => choose({ minute })}
        accessibilityLabel="Минута отправки"
        flex={1}
      />
    </View>
  );
}

/**
 * The band covers the points from 80 to 120 of a wheel that is 200 high, which is where
 * WheelColumn puts its selected row; a change to the padding there has to be made here too. It
 * takes no touches, so a drag that begins on it still reaches the wheel.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    panel: {
      flexDirection: 'row',
      gap: 2 * space.lg,
      paddingHorizontal: space.lg,
      paddingVertical: space.md,
    },
    column: { flex: 1, justifyContent: 'space-between', gap: space.md },
    header: { flexDirection: 'row', alignItems: 'center', minHeight: 28 },
    title: { flexGrow: 1, flexShrink: 1, marginHorizontal: space.sm, textAlign: 'center' },
    // So much that the title loses not even a fraction of a point, which would cut its last letters.
    balance: { flexShrink: 100_000, opacity: 0 },
    pressed: { opacity: 0.5 },
    // The chips scroll to the panel's edges.
    strip: { flexGrow: 0, marginHorizontal: -space.lg },
    presets: { gap: space.sm, paddingHorizontal: space.lg },
    preset: {
      minHeight: 36,
      justifyContent: 'center',
      paddingHorizontal: space.md,
      borderRadius: radius.full,
      backgroundColor: color.chip,
    },
    beside: { flex: 1 },
    wheels: { flexDirection: 'row' },
    band: {
      position: 'absolute',
      start: 0,
      end: 0,
      top: 2 * ROW_HEIGHT,
      height: ROW_HEIGHT,
      borderRadius: radius.md,
      backgroundColor: color.overlay,
      pointerEvents: 'none',
    },
    error: { textAlign: 'center' },
  });
