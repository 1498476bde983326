import { useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';

import { chatsActions } from '@/chats/slice';
import { storyBackOf, type Params } from '@/navigation/routeParams';
import { lazyScreen } from '@/shell/lazyScreen';
import type { ChatType } from '@/store/chatKey';
import { useAppDispatch } from '@/store/hooks';

const ConversationView = lazyScreen('ConversationView');

export default function ChatScreen() {
  const dispatch = useAppDispatch();
  const params = useLocalSearchParams<Params>();
  const { type = 'user', handle, start } = params;
  const chatId = Number(params.id);

  useEffect(() => {
    if (type === 'bot' && handle)
      dispatch(chatsActions.rememberBot({ botId: chatId, handle, startPayload: start }));
  }, [dispatch, type, chatId, handle, start]);

  return (
    <ConversationView chatId={chatId} chatType={type as ChatType} storyBack={storyBackOf(params)} />
  );
}
