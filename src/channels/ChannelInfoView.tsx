/*
 * Renders the shared NotBuiltYet view and hands it all its props.
 */
import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface ChannelInfoViewProps {
  channelId: number;
  embedded?: boolean;
  onBack?: () => void;
}

export function ChannelInfoView(props: ChannelInfoViewProps) {
  return <NotBuiltYet {...props} />;
}
