import { useCloseOnChatDeleted } from '@/chats/deletion/useCloseOnChatDeleted';
import type { StoryBack } from '@/navigation/routeParams';
import { chatKey, type ChatType } from '@/store/chatKey';
import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface ConversationViewProps {
  chatId: number;
  chatType: ChatType;
  embedded?: boolean;
  onBack?: () => void;
  storyBack?: StoryBack;
}

export function ConversationView(props: ConversationViewProps) {
  const { chatId, chatType, embedded = false } = props;
  useCloseOnChatDeleted(chatKey(chatId, chatType), embedded);
  return <NotBuiltYet {...props} />;
}
