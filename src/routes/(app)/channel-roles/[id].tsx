import { useLocalSearchParams } from 'expo-router';

import { ChannelRolesView } from '@/channels/ChannelRolesView';
import type { Params } from '@/navigation/routeParams';

export default function ChannelRolesRoute() {
  const params = useLocalSearchParams<Params>();
  return <ChannelRolesView channelId={Number(params.id)} />;
}
