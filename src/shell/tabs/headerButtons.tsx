import { router } from 'expo-router';

import { IconButton } from '@/ui/controls';
import { theme } from '@/ui/theme';

/** At the start of the chats tab's header. */
export const NewChatButton = () => (
  <IconButton
    name="edit"
    color="accent"
    accessibilityLabel="Новый чат"
    // Two quick presses open one.
    onPress={() => router.navigate('/(app)/new-chat')}
    style={{ marginStart: theme.space.sm }}
  />
);

/** At its end. */
export const NewStoryButton = () => (
  <IconButton
    name="plus-circle"
    color="accent"
    accessibilityLabel="Новая история"
    onPress={() => router.navigate('/(app)/story-gallery')}
    style={{ marginEnd: theme.space.sm }}
  />
);
