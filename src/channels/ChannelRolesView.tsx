/*
 * Renders the shared NotBuiltYet view and passes every prop through to it.
 */
import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface ChannelRolesViewProps {
  channelId: number;
  embedded?: boolean;
  onBack?: () => void;
}

export function ChannelRolesView(props: ChannelRolesViewProps) {
  return <NotBuiltYet {...props} />;
}
