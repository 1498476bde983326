/*
 * Opens a conversation by the chat type and id in its address. The type decides: an unknown one
 * gets the screen for unknown addresses, and a bot with a handle is also remembered in the store.
 */
import { useEffect } from 'react';

import { chatsActions } from '@/chats/slice';
import { sanitizeStartPayload, storyBackOf, type Params } from '@/navigation/routeParams';
import { idScreen } from '@/shell/idScreen';
import { lazyScreen } from '@/shell/lazyScreen';
import { asChatType } from '@/store/chatKey';
import { useAppDispatch } from '@/store/hooks';

const ConversationView = lazyScreen('ConversationView');
const UnknownAddress = lazyScreen('UnknownAddress');

export default idScreen((id, params) => <ChatScreen chatId={id} params={params} />);

function ChatScreen({ chatId, params }: { chatId: number; params: Params }) {
  const dispatch = useAppDispatch();
  const { handle } = params;
  const type = asChatType(params.type);
  const startPayload = sanitizeStartPayload(params.start);

  // A new start payload for the same bot is dispatched again, as it is among the dependencies.
  useEffect(() => {
    if (type === 'bot' && handle)
      dispatch(chatsActions.rememberBot({ botId: chatId, handle, startPayload }));
  }, [dispatch, type, chatId, handle, startPayload]);

  // Stays below the hooks, which React needs in the same order at each render.
  if (!type) return <UnknownAddress />;
  return <ConversationView chatId={chatId} chatType={type} storyBack={storyBackOf(params)} />;
}
