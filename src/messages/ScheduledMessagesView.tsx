/*
 * Puts a placeholder where a chat's scheduled messages would be, handing on whatever props it is
 * given.
 */
import type { ChatType } from '@/store/chatKey';
import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface ScheduledMessagesViewProps {
  chatId?: number;
  chatType?: ChatType;
  embedded?: boolean;
  onBack?: () => void;
}

export function ScheduledMessagesView(props: ScheduledMessagesViewProps) {
  return <NotBuiltYet {...props} />;
}
