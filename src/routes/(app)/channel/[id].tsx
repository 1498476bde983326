import { useLocalSearchParams } from 'expo-router';

import { ChannelFeedView } from '@/channels/ChannelFeedView';
import { anchorPostIdOf, type Params } from '@/navigation/routeParams';

export default function ChannelScreen() {
  const params = useLocalSearchParams<Params>();
  return <ChannelFeedView channelId={Number(params.id)} anchorPostId={anchorPostIdOf(params)} />;
}
