import { useState } from 'react';
import { StyleSheet } from 'react-native';

import { createChannel } from '@/channels/requests';
import { CHANNEL_DESCRIPTION_MAX, CHAT_TITLE_MAX } from '@/lib/fieldLimits';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { ScrollView } from '@/platform/lists/ScrollView';
import { Card, FormLine } from '@/ui/cards';
import { Divider, HeaderButton } from '@/ui/controls';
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
        <Card>
          <FormLine
            ref={field}
            value={title}
            onChangeText={setTitle}
            placeholder="Название канала"
            maxLength={CHAT_TITLE_MAX}
            disabled={isFixed}
          />
          <Divider />
          <FormLine
            value={description}
            onChangeText={setDescription}
            placeholder="Описание (необязательно)"
            maxLength={CHANNEL_DESCRIPTION_MAX}
            disabled={isFixed}
            multiline
            style={styles.description}
          />
        </Card>
      </ScrollView>
    </PaneOrScreen>
  );
}

const styles = StyleSheet.create({
  form: { paddingVertical: theme.space.xl, paddingHorizontal: theme.space.lg },
  description: { minHeight: 88, paddingVertical: theme.space.md, textAlignVertical: 'top' },
});
