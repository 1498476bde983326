/*
 * Draws the caption field and the send button under picked media. The field takes its text once
 * and reports each change through `onChange`, so the owner holds the current caption and `onSend`
 * carries none. The button and the field's own submit both go through one check, which refuses
 * while the bar is disabled or sending.
 */
import '@/platform/phoneFont';

import { useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { TextArea } from '@/platform/typing/TextArea';
import { AccentButton, Icon } from '@/ui/controls';
import { useMaxFontMultiplier, useTextScaleFactor, useTypeScale } from '@/ui/text';
import { useTheme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { composerInputMetrics } from '../metrics';

/**
 * Limits the whole pill. The field inside gets 120 - 2 * 5 = 110, as the pill's own padding takes
 * the rest.
 */
const MAX_HEIGHT = 120;
/** Keeps a text that scrolls off the pill's round edge. */
const EDGE = 5;

interface CaptionBarProps {
  initialCaption: string;
  onChange: (caption: string) => void;
  onSend: () => void;
  /**
   * Blocks sending only: the caption can still be edited, whereas `isSending` locks the field too.
   */
  isDisabled?: boolean;
  /** What was picked is being made ready. */
  isSending?: boolean;
  /** It lies on a dark window, whatever the theme is. */
  isOnMedia?: boolean;
}

/** What is written under photos and videos before they go out. */
export function CaptionBar({
  initialCaption,
  onChange,
  onSend,
  isDisabled = false,
  isSending = false,
  isOnMedia = false,
}: CaptionBarProps) {
  const styles = useThemedStyles(createStyles);
  const { color } = useTheme();
  const { preview: fontSize } = useTypeScale();
  // Both follow the text scale, and the field's sizes are worked out from them less the pill's
  // `EDGE`. With a `minH` of 40 and a `lineHeight` of 20, say, the padding is (40 - 20) / 2 - 5 =
  // 5 and the least height 30, which the pill's two edges bring back to 40 with the line in the
  // middle.
  const { lineHeight, minH } = composerInputMetrics(useTextScaleFactor());
  const maxFontSizeMultiplier = useMaxFontMultiplier();
  // From then on the field keeps its text by itself.
  const [text] = useState(initialCaption);
  const isBlocked = isDisabled || isSending;
  const submit = () => {
    // The field can submit without the button, so disabling the button alone wouldn't be enough.
    if (!isBlocked) onSend();
  };
  return (
    <View style={styles.row}>
      <View style={[styles.pill, isOnMedia && styles.pillOnMedia]}>
        <TextArea
          accessibilityLabel="Подпись"
          defaultValue={text}
          editable={!isSending}
          placeholder="Подпись…"
          placeholderTextColor={isOnMedia ? color.onMediaMuted : color.textMuted}
          selectionColor={color.accent}
          maxFontSizeMultiplier={maxFontSizeMultiplier}
          onType={onChange}
          onSelect={() => {}}
          onSubmit={submit}
          style={[
            styles.field,
            {
              color: isOnMedia ? color.onMedia : color.ink,
              fontSize,
              lineHeight,
              minHeight: minH - 2 * EDGE,
              paddingVertical: (minH - lineHeight) / 2 - EDGE,
            },
          ]}
        />
      </View>
      <AccentButton
        label="Отправить"
        hitSlop={8}
        disabled={isBlocked}
        isDimmed={isDisabled}
        onPress={submit}
      >
        {isSending ? (
          <ActivityIndicator size="small" color={color.onAccent} />
        ) : (
          <Icon name="arrow-up" size={20} color="onAccent" />
        )}
      </AccentButton>
    </View>
  );
}

/**
 * `minWidth: 0` lets the pill shrink beside the button. The two height limits belong together:
 * both come from `MAX_HEIGHT`, and changing one alone would cut the text off or leave the pill
 * unfilled.
 */
const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'flex-end', gap: space.sm },
    pill: {
      flex: 1,
      minWidth: 0,
      minHeight: 40,
      maxHeight: MAX_HEIGHT,
      justifyContent: 'center',
      paddingHorizontal: space.lg,
      paddingVertical: EDGE,
      overflow: 'hidden',
      borderRadius: radius.pill,
      backgroundColor: color.chip,
    },
    pillOnMedia: { backgroundColor: color.onAccentSoft },
    field: {
      width: '100%',
      maxHeight: MAX_HEIGHT - 2 * EDGE,
      paddingHorizontal: 0,
      // The caret shows the focus; a browser's own outline has no width to take away.
      outlineStyle: 'solid',
      outlineWidth: 0,
    },
  });
