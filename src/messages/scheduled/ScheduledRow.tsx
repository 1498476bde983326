/*
 * Draws one scheduled message with its time and text, and below it the editor for either of them
 * when one is open. The row holds no state of the edit: it reports presses, saved values and
 * closing to the list, which decides through `editing` what is shown. An editor begins with what
 * couldn't be saved before, otherwise with the message's own value, and is brought into view as it
 * opens.
 */
import { memo, type ReactNode, useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';

import { ScheduleTimePicker } from '@/composer/schedule/ScheduleTimePicker';
import { Pressable } from '@/platform/Pressable';
import { onKeyboardSettled } from '@/platform/typing/keyboard';
import { Icon } from '@/ui/controls';
import { useReveal } from '@/ui/list/RowList';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { formatScheduleAt } from './rules';
import type { ScheduledChanges, ScheduledMessage } from './slice';
import { TextEditor } from './TextEditor';

/** What is being edited, beginning with what couldn't be saved, if anything. */
export interface ScheduledEdit {
  mode: 'time' | 'text';
  unsaved?: ScheduledChanges;
}

/** Each keeps its identity. */
export interface ScheduledRowHandlers {
  onPress: (message: ScheduledMessage) => void;
  /**
   * The changes hold one field, the text or the time, according to which editor was open.
   */
  onSave: (message: ScheduledMessage, changes: ScheduledChanges) => void;
  onCloseEditor: () => void;
}

interface ScheduledRowProps extends ScheduledRowHandlers {
  message: ScheduledMessage;
  /** Of its chat, in a list of all chats. */
  title?: string;
  /** Under it. */
  editing: ScheduledEdit | null;
  /**
   * Blocks presses on the row from outside; a row whose own editor is open can't be pressed
   * either.
   */
  disabled: boolean;
}

/**
 * Depends on the current moment as well, so a row shows the wording of its last render.
 */
export const sendTimeOf = ({ scheduleDate }: ScheduledMessage) =>
  formatScheduleAt(scheduleDate, Date.now());

export const ScheduledRow = memo(function ScheduledRow({
  message,
  title,
  editing,
  disabled,
  onPress,
  onSave,
  onCloseEditor,
}: ScheduledRowProps) {
  const styles = useThemedStyles(createStyles);
  const time = sendTimeOf(message);
  // The text may be null. The editor needs a string, and the row then shows «Без текста».
  const text = message.text ?? '';
  return (
    <View style={styles.item}>
      <Pressable
        role="button"
        accessibilityLabel={`Отложенное сообщение, ${time}`}
        disabled={disabled || editing !== null}
        onPress={() => onPress(message)}
        style={({ pressed }) => [styles.row, pressed && styles.pressed]}
      >
        <View style={styles.texts}>
          <View style={styles.line}>
            <Text variant="preview" weight="semibold" color="accent">
              {time}
            </Text>
            {message.silent && <Icon name="bell-off" size={14} color="textMuted" />}
            {title && (
              <Text variant="preview" muted numberOfLines={1} style={styles.title}>
                {`· ${title}`}
              </Text>
            )}
          </View>
          <Text numberOfLines={2}>{text.trim() || 'Без текста'}</Text>
        </View>
        <Icon name="more-horizontal" size={20} color="textMuted" />
      </Pressable>
      {editing && (
        <InSight>
          {editing.mode === 'text' ? (
            <TextEditor
              initial={editing.unsaved?.text ?? text}
              onSave={(changed) => onSave(message, { text: changed })}
              onCancel={onCloseEditor}
            />
          ) : (
            <ScheduleTimePicker
              initial={editing.unsaved?.scheduleDate ?? message.scheduleDate}
              title="Новое время"
              confirmLabel="Сохранить"
              onConfirm={(scheduleDate) => onSave(message, { scheduleDate })}
              onCancel={onCloseEditor}
            />
          )}
        </InSight>
      )}
    </View>
  );
});

/** An editor under the last rows would open below the screen, or behind the keyboard. */
function InSight({ children }: { children: ReactNode }) {
  const view = useRef<View>(null);
  const reveal = useReveal();
  // The keyboard can cover an editor that was already in view, so it is revealed again once the
  // keyboard has settled. What onKeyboardSettled returns becomes the effect's cleanup. onLayout
  // covers the first appearance and later changes in size.
  useEffect(() => onKeyboardSettled(() => reveal(view.current)), [reveal]);
  return (
    <View ref={view} onLayout={() => reveal(view.current)}>
      {children}
    </View>
  );
}

/**
 * `texts` takes the free width, so the icon stays at the edge, and `title` shrinks so that a long
 * chat name doesn't push the time out.
 */
const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    item: { borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: color.border },
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      paddingHorizontal: space.lg,
      paddingVertical: space.md,
    },
    pressed: { backgroundColor: color.overlay },
    texts: { flex: 1, gap: space.xs },
    line: { flexDirection: 'row', alignItems: 'center', gap: 6 },
    title: { flexShrink: 1 },
  });
