import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface ChannelFeedViewProps {
  channelId: number;
  embedded?: boolean;
  /** Opens the feed at this post. */
  anchorPostId?: number;
}

export function ChannelFeedView(props: ChannelFeedViewProps) {
  return <NotBuiltYet {...props} />;
}
