/*
 * Shows a row of formatting buttons while a range of the composed text is selected, and nothing
 * otherwise. The editor is the single source: the bar reads text and selection from it, and a
 * press hands the button's format back to it through `formatSelection`. No state is kept here, so
 * the bar goes away as soon as the selection collapses.
 */
import { StyleSheet, Text as PlatformText, View, type TextStyle } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import type { TextFormat } from '../markup/wrapSelection';
import { useComposed, type Editor } from '../text/editor';
import { formatSelection } from '../text/tools';

/** Narrow enough to stand apart on the smallest phones. */
const MONOSPACE: TextStyle = { fontFamily: 'monospace', letterSpacing: -2 };

/**
 * Drawn in this order. `format` is also the React key, so each may stand here once. `name` is what
 * a screen reader says, since the label is just a letter or a sign, and `style` is laid over the
 * common label style.
 */
const ACTIONS: readonly { format: TextFormat; label: string; name: string; style?: TextStyle }[] = [
  { format: 'bold', label: 'Ж', name: 'Жирный', style: { fontWeight: '700' } },
  { format: 'italic', label: 'К', name: 'Курсив', style: { fontStyle: 'italic' } },
  {
    format: 'underline',
    label: 'Ч',
    name: 'Подчёркнутый',
    style: { textDecorationLine: 'underline' },
  },
  {
    format: 'strikethrough',
    label: 'З',
    name: 'Зачёркнутый',
    style: { textDecorationLine: 'line-through' },
  },
  { format: 'code', label: '{ }', name: 'Моноширинный', style: MONOSPACE },
  { format: 'pre', label: '{{}}', name: 'Блок кода', style: MONOSPACE },
  { format: 'spoiler', label: 'С', name: 'Спойлер', style: { fontWeight: '600' } },
  { format: 'blockquote', label: '❝', name: 'Цитата' },
  { format: 'link', label: '🔗', name: 'Ссылка' },
];

/** Floats above the field while something in it is selected. */
export function FormatBar({ editor }: { editor: Editor }) {
  const styles = useThemedStyles(createStyles);
  // A caret is a selection of no length: 3 to 3 hides the bar, 3 to 6 shows it. An empty text
  // hides it whatever the selection says.
  const isSelecting = useComposed(editor, ({ text, selection }) =>
    Boolean(text && selection.end > selection.start),
  );
  if (!isSelecting) return null;
  return (
    <View style={styles.bar}>
      {ACTIONS.map(({ format, label, name, style }) => (
        <Pressable
          key={format}
          role="button"
          accessibilityLabel={name}
          onPress={() => formatSelection(editor, format)}
          style={({ pressed }) => [styles.button, pressed && styles.pressed]}
        >
          <PlatformText allowFontScaling={false} style={[styles.label, style]}>
            {label}
          </PlatformText>
        </Pressable>
      ))}
    </View>
  );
}

/**
 * Nine buttons of at least 26 take 234 of the bar's minimum of 256, which leaves 22 for its
 * padding and borders. One more button would need 260 and no longer fit.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    bar: {
      position: 'absolute',
      bottom: '100%',
      left: 0,
      width: '100%',
      // On the narrowest phones it reaches over the button beside the field.
      minWidth: 256,
      maxWidth: 340,
      flexDirection: 'row',
      marginBottom: space.sm,
      paddingHorizontal: space.xs,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: color.border,
      borderRadius: radius.pill,
      backgroundColor: color.surface,
      boxShadow: '0 4px 16px rgba(0,0,0,0.12)',
    },
    button: {
      flexGrow: 1,
      minWidth: 26,
      height: 40,
      alignItems: 'center',
      justifyContent: 'center',
    },
    pressed: { opacity: 0.5 },
    label: { fontSize: 15, color: color.ink, textAlign: 'center' },
  });
