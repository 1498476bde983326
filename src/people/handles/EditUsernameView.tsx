/*
 * Shows the form for the user's own username, as a pane or as a screen of its own.
 * `useUsernameForm` holds the entry and does the saving, while this view picks the note under the
 * field and leaves once the name is saved. The header button and the keyboard's done key take the
 * same way out.
 */
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { useLeave } from '@/navigation/useLeave';
import { Card, Form, FormLine } from '@/ui/cards';
import { HeaderButton } from '@/ui/controls';
import { AS_TYPED } from '@/ui/controls/FormField';

import { usernameNote, type UsernameNote } from './usernameNote';
import { useUsernameForm } from './useUsernameForm';

interface EditUsernameViewProps {
  embedded?: boolean;
  onBack?: () => void;
}

const hintFor = (value: string): UsernameNote => [
  `Другие смогут найти вас по @${value || 'username'} и упоминать в чатах.`,
  'textMuted',
];

/** Where users choose the name by which others find and mention them. */
export function EditUsernameView({ embedded = false, onBack }: EditUsernameViewProps) {
  const { entry, canSave, isSaving, onChangeText, save } = useUsernameForm();
  const leave = useLeave({ embedded, onBack, fallback: '/(app)/(tabs)/settings' });
  // Leaves only if `save` reports success; otherwise the user stays with the entry. The done key
  // gets here without a look at `canSave`, so the result of `save` alone decides.
  const saveAndLeave = async () => {
    if (await save()) leave();
  };

  // A note about the entry comes first; the general hint fills in when there is none.
  const [note, color] = usernameNote(entry, { countsMissing: true }) ?? hintFor(entry.value);
  return (
    <PaneOrScreen
      title="Имя пользователя"
      embedded={embedded}
      onBack={onBack}
      right={
        <HeaderButton
          label="Сохранить"
          disabled={!canSave}
          busy={isSaving}
          onPress={saveAndLeave}
        />
      }
    >
      <Form>
        <Card note={note} noteColor={color}>
          <FormLine
            prefix="@"
            placeholder="username"
            {...AS_TYPED}
            value={entry.value}
            onChangeText={onChangeText}
            onSubmitEditing={saveAndLeave}
            accessibilityLabel="Имя пользователя"
            returnKeyType="done"
            autoFocus
          />
        </Card>
      </Form>
    </PaneOrScreen>
  );
}
