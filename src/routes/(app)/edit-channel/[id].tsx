import { useLocalSearchParams } from 'expo-router';

import { EditChannelView } from '@/channels/EditChannelView';
import type { Params } from '@/navigation/routeParams';

export default function EditChannelRoute() {
  const params = useLocalSearchParams<Params>();
  return <EditChannelView channelId={Number(params.id)} />;
}
