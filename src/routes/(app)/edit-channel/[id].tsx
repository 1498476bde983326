import { useLocalSearchParams } from 'expo-router';

import type { Params } from '@/navigation/routeParams';
import { lazyScreen } from '@/shell/lazyScreen';

const EditChannelView = lazyScreen('EditChannelView');

export default function EditChannelRoute() {
  const params = useLocalSearchParams<Params>();
  return <EditChannelView channelId={Number(params.id)} />;
}
