import '@/platform/phoneFont';

import { useCallback, useImperativeHandle, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { TextArea } from '@/platform/typing/TextArea';
import type { TextAreaHandle } from '@/platform/typing/TextArea.types';
import { useWindowSize } from '@/platform/windowSize';
import { useMaxFontMultiplier, useTextScaleFactor, useTypeScale } from '@/ui/text';
import { useTheme } from '@/ui/theme';

import { composerInputMetrics } from '../metrics';
import { createFieldPair, type FieldPair } from './fieldPair';
import type { Editor } from '../text/editor';

/** Of the pill around the field. */
export const MAX_HEIGHT = 120;
/** Keeps a text that scrolls off the pill's round edge. */
const EDGE = 5;

export interface InputFieldsProps {
  id: string;
  editor: Editor;
  placeholder: string;
  onTyping?: () => void;
  onFocus: () => void;
  onSubmit: () => void;
}

export function InputFields(props: InputFieldsProps) {
  const { editor } = props;
  const [turn, setTurn] = useState(0);
  const [pair] = useState(() => createFieldPair(setTurn));
  useImperativeHandle(editor.attach, () => pair.field, [pair]);

  return [turn, turn + 1].map((number) => (
    <InputField key={number} {...props} pair={pair} number={number} isSpare={number !== turn} />
  ));
}

interface InputFieldProps extends InputFieldsProps {
  pair: FieldPair;
  number: number;
  isSpare: boolean;
}

function InputField({
  id,
  editor,
  placeholder,
  onTyping,
  onFocus,
  onSubmit,
  pair,
  number,
  isSpare,
}: InputFieldProps) {
  const { color } = useTheme();
  const { preview } = useTypeScale();
  const maxMultiplier = useMaxFontMultiplier();
  const { lineHeight, minH, maxH } = composerInputMetrics(
    useTextScaleFactor(),
    useWindowSize().height,
  );
  // A new function would take the field away for a moment, in which somebody may write to it.
  const ref = useCallback(
    (handle: TextAreaHandle | null) => (handle ? pair.hold(number, handle) : undefined),
    [pair, number],
  );
  // Taken when the field is first drawn: from then on it keeps its text by itself.
  const [initialText] = useState(() => (isSpare ? '' : editor.get().text));

  return (
    // Else the phone would hang the field into another view when it takes over, and close the keyboard.
    <View collapsable={false} style={isSpare ? styles.spare : styles.active}>
      <TextArea
        ref={ref}
        id={isSpare ? undefined : id}
        aria-hidden={isSpare}
        tabIndex={isSpare ? -1 : 0}
        defaultValue={initialText}
        placeholder={isSpare ? undefined : placeholder}
        placeholderTextColor={color.textMuted}
        selectionColor={color.accent}
        maxFontSizeMultiplier={maxMultiplier}
        onType={(text, selection) => {
          if (!pair.isActive(number)) return;
          editor.typed(text, selection);
          onTyping?.();
        }}
        onSelect={(selection) => {
          if (pair.isActive(number)) editor.selected(selection);
        }}
        onFocus={onFocus}
        onSubmit={onSubmit}
        style={[
          styles.field,
          {
            color: color.ink,
            fontSize: preview,
            lineHeight,
            minHeight: minH - 2 * EDGE,
            maxHeight: Math.min(maxH, MAX_HEIGHT) - 2 * EDGE,
            paddingVertical: (minH - lineHeight) / 2 - EDGE,
          },
        ]}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  active: { paddingVertical: EDGE },
  spare: {
    position: 'absolute',
    width: 1,
    height: 1,
    overflow: 'hidden',
    opacity: 0,
    pointerEvents: 'none',
  },
  field: {
    width: '100%',
    paddingHorizontal: 0,
    // The caret shows the focus; a browser's own outline has no width to take away.
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
});
