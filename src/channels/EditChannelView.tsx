/*
 * Renders the shared NotBuiltYet view and hands over its props, callbacks included.
 */
import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface EditChannelViewProps {
  channelId: number;
  embedded?: boolean;
  onBack?: () => void;
  onDeleted?: () => void;
}

export function EditChannelView(props: EditChannelViewProps) {
  return <NotBuiltYet {...props} />;
}
