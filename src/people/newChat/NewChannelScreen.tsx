/*
 * Shows the form for a new channel and passes a request made of its fields to `useCreation`, which
 * sends it and opens the channel. The fields are locked while that runs and stay so once it has
 * succeeded; after a failure they can be edited again, with their text kept.
 */
import { useState } from 'react';

import { createChannel } from '@/channels/requests';
import { CHANNEL_DESCRIPTION_MAX, CHAT_TITLE_MAX } from '@/lib/fieldLimits';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { Card, Form, FormLine } from '@/ui/cards';
import { Divider, HeaderButton } from '@/ui/controls';
import { useFocusOnOpen } from '@/ui/useFocusOnOpen';

import { useCreation } from './useCreation';

export function NewChannelScreen() {
  const field = useFocusOnOpen();
  const [title, setTitle] = useState('');
  const [description, setDescription] = useState('');
  const { create, seen, isCreating, isFixed } = useCreation('channel');

  // Trimmed like the check on the button, so a title of spaces can't be sent. A blank description
  // goes as undefined. `seen` is the chats state from the form's first render.
  const submit = () =>
    void create(createChannel(title.trim(), description.trim() || undefined, seen));

  return (
    <PaneOrScreen
      title="Новый канал"
      right={
        <HeaderButton label="Создать" onPress={submit} disabled={!title.trim()} busy={isCreating} />
      }
    >
      <Form>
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
          />
        </Card>
      </Form>
    </PaneOrScreen>
  );
}
