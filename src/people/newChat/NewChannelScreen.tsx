import { useState } from 'react';
import { StyleSheet } from 'react-native';

import { createChannel } from '@/channels/requests';
import { CHANNEL_DESCRIPTION_MAX, CHAT_TITLE_MAX } from '@/lib/fieldLimits';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { ScrollView } from '@/platform/lists/ScrollView';
import { HeaderButton } from '@/ui/controls';
import { FormField } from '@/ui/controls/FormField';
import { useContentCap } from '@/ui/layout/Screen';
import { theme } from '@/ui/theme';
import { useFocusOnOpen } from '@/ui/useFocusOnOpen';

import { useCreation } from './useCreation';

export function NewChannelScreen() {
  const cap = useContentCap();
  const field = useFocusOnOpen();
  const [title, setTitle] = useState('');
  const [description, setDescription] = useState('');
  const { create, isCreating, isFixed } = useCreation('channel');

  const submit = () => void create(createChannel(title.trim(), description.trim() || undefined));

  return (
    <PaneOrScreen
      title="Новый канал"
      right={
        <HeaderButton label="Создать" onPress={submit} disabled={!title.trim()} busy={isCreating} />
      }
    >
      <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={[styles.form, cap]}>
        <FormField
          ref={field}
          value={title}
          onChangeText={setTitle}
          placeholder="Название канала"
          maxLength={CHAT_TITLE_MAX}
          editable={!isFixed}
        />
        <FormField
          value={description}
          onChangeText={setDescription}
          placeholder="Описание (необязательно)"
          maxLength={CHANNEL_DESCRIPTION_MAX}
          editable={!isFixed}
          multiline
          style={styles.description}
        />
      </ScrollView>
    </PaneOrScreen>
  );
}

const styles = StyleSheet.create({
  form: { gap: theme.space.md, padding: theme.space.lg },
  description: { minHeight: 88, paddingVertical: theme.space.md, textAlignVertical: 'top' },
});
