/*
 * Edits the text of a scheduled message in place and hands the result to its parent on saving. The
 * draft lives here alone, so it is lost when the parent closes the editor. The caret is put at the
 * end once, and after the first change of selection the field looks after it itself.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { dismissKeyboard } from '@/platform/typing/keyboard';
import { Button } from '@/ui/controls/Button';
import { FormField } from '@/ui/controls/FormField';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { MESSAGE_TEXT_MAX } from '../splitMessage';

interface TextEditorProps {
  initial: string;
  onSave: (text: string) => void;
  onCancel: () => void;
}

export function TextEditor({ initial, onSave, onCancel }: TextEditorProps) {
  const [text, setText] = useState(initial);
  /** A browser would begin at the start of the text. */
  const [firstCaret, setFirstCaret] = useState<{ start: number } | undefined>({
    start: initial.length,
  });
  // Counted without the spaces around, since the text is saved that way. Three characters over the
  // limit show as −3 and block saving; exactly at the limit the excess is 0 and saving works.
  const excess = text.trim().length - MESSAGE_TEXT_MAX;
  // An empty text gets through here too; the list ignores it.
  const save = () => {
    dismissKeyboard();
    onSave(text.trim());
  };
  return (
    <View style={styles.editor}>
      <FormField
        autoFocus
        multiline
        value={text}
        onChangeText={setText}
        selection={firstCaret}
        onSelectionChange={() => setFirstCaret(undefined)}
        placeholder="Текст сообщения"
        accessibilityLabel="Текст отложенного сообщения"
        style={styles.field}
      />
      <View style={styles.footer}>
        <Text variant="caption" color="danger" style={styles.notice}>
          {excess > 0 && `Слишком длинно: −${excess}`}
        </Text>
        <Button kind="text" label="Отмена" color="textMuted" onPress={onCancel} />
        <Button kind="text" label="Сохранить" disabled={excess > 0} onPress={save} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  editor: { paddingHorizontal: theme.space.lg, paddingBottom: theme.space.sm },
  field: { height: 120, paddingVertical: theme.space.md, textAlignVertical: 'top' },
  footer: { flexDirection: 'row', alignItems: 'center' },
  notice: { flex: 1 },
});
