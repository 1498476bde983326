/*
 * Lets the user write a comment under a story and holds the story still meanwhile. The text lives
 * twice: the parent has it as a prop and hears of changes through onType, while the field keeps
 * its own copy after the first render. Clearing it therefore takes two calls. The return key and
 * the button lead to the same send, and the button is there only when the text has more than
 * spaces.
 */
import '@/platform/phoneFont';

import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { composerInputMetrics } from '@/composer/metrics';
import { dismissKeyboard, onKeyboardGone } from '@/platform/typing/keyboard';
import { TextArea } from '@/platform/typing/TextArea';
import type { TextAreaHandle } from '@/platform/typing/TextArea.types';
import { useWindowSize } from '@/platform/windowSize';
import { AccentButton, Icon } from '@/ui/controls';
import { Text, useMaxFontMultiplier, useTextScaleFactor, useTypeScale } from '@/ui/text';
import { theme } from '@/ui/theme';

import { usePauseWhile } from './pauses';

/** Keeps a text that scrolls off the pill's round edge. */
const EDGE = 4;

interface CommentFieldProps {
  text: string;
  /**
   * The parent must put this back into text, because the placeholder, the pause and the button go
   * by that prop.
   */
  onType: (text: string) => void;
  /** null while there is no story. */
  onSend: ((text: string) => void) | null;
  /**
   * A further limit on the height of the whole pill. Without it, only the limit from the
   * composer's metrics counts.
   */
  maxHeight?: number;
}

export function CommentField({ text, onType, onSend, maxHeight = Infinity }: CommentFieldProps) {
  const field = useRef<TextAreaHandle>(null);
  // From then on the field keeps its text by itself.
  const [initialText] = useState(text);
  const [isFocused, setFocused] = useState(false);
  // Untrimmed on purpose of the check: even a single space keeps the story paused after the focus
  // is gone, and so does a draft that was there at the start.
  usePauseWhile(isFocused || text !== '');
  // Otherwise the story would wait for a field in which nobody can write.
  useEffect(() => (isFocused ? onKeyboardGone(dismissKeyboard) : undefined), [isFocused]);

  const { preview: fontSize } = useTypeScale();
  const { height } = useWindowSize();
  const { lineHeight, minH, maxH } = composerInputMetrics(useTextScaleFactor(), height);
  // The pill adds EDGE above and below, so the field is smaller by twice that. With minH 40 and
  // lineHeight 20, the field is at least 32 high with a padding of 6, and 6 + 20 + 6 fills it
  // exactly. The placeholder sits at 10 from the top of the pill, which is EDGE plus that padding,
  // and so lies on the first line.
  const sizes = {
    fontSize,
    lineHeight,
    minHeight: minH - 2 * EDGE,
    maxHeight: Math.min(maxH, maxHeight) - 2 * EDGE,
    paddingVertical: (minH - lineHeight) / 2 - EDGE,
  };

  const send = () => {
    const comment = text.trim();
    // Spaces alone, or a story that hasn't come, leave the text and the keyboard as they are, so
    // nothing typed is lost.
    if (!comment || !onSend) return;
    // Empties the field's own copy; the onType call after it empties the parent's. Doing just one
    // would leave the two apart. The trimmed comment was taken before, so it is still there for
    // onSend.
    field.current?.write('', { start: 0, end: 0 });
    onType('');
    dismissKeyboard();
    onSend(comment);
  };

  return (
    <>
      <View style={styles.pill}>
        {/* The field's own placeholder would take a second line on most phones. */}
        {text === '' && (
          <Text
            aria-hidden
            variant="preview"
            color="onMediaMuted"
            numberOfLines={1}
            style={[styles.placeholder, { lineHeight, top: (minH - lineHeight) / 2 }]}
          >
            Написать комментарий…
          </Text>
        )}
        <TextArea
          ref={field}
          accessibilityLabel="Написать комментарий к истории"
          selectionColor={theme.color.accent}
          maxFontSizeMultiplier={useMaxFontMultiplier()}
          defaultValue={initialText}
          onType={onType}
          onSelect={() => {}}
          onSubmit={send}
          submitsOnReturn
          onFocus={() => setFocused(true)}
          onBlur={() => setFocused(false)}
          style={[styles.field, sizes]}
        />
      </View>
      {text.trim() !== '' && (
        <AccentButton label="Отправить комментарий" hitSlop={8} onPress={send}>
          <Icon name="arrow-up" size={20} color="onAccent" />
        </AccentButton>
      )}
    </>
  );
}

/**
 * The pill's vertical padding must stay EDGE and its horizontal one equal to the placeholder's
 * left and right, or the placeholder no longer lies where the typed text begins.
 */
const styles = StyleSheet.create({
  pill: {
    flex: 1,
    minWidth: 0,
    paddingHorizontal: theme.space.lg,
    paddingVertical: EDGE,
    overflow: 'hidden',
    borderRadius: theme.radius.pill,
    backgroundColor: theme.color.onAccentSoft,
  },
  placeholder: {
    position: 'absolute',
    left: theme.space.lg,
    right: theme.space.lg,
    pointerEvents: 'none',
  },
  field: {
    width: '100%',
    paddingHorizontal: 0,
    color: theme.color.onMedia,
    // The caret shows the focus; a browser's own outline has no width to take away.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
});
