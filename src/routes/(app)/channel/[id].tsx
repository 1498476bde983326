import { useLocalSearchParams } from 'expo-router';

import { anchorPostIdOf, type Params } from '@/navigation/routeParams';
import { lazyScreen } from '@/shell/lazyScreen';

const ChannelFeedView = lazyScreen('ChannelFeedView');

export default function ChannelScreen() {
  const params = useLocalSearchParams<Params>();
  return <ChannelFeedView channelId={Number(params.id)} anchorPostId={anchorPostIdOf(params)} />;
}
