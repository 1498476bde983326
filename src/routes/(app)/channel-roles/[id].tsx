import { useLocalSearchParams } from 'expo-router';

import type { Params } from '@/navigation/routeParams';
import { lazyScreen } from '@/shell/lazyScreen';

const ChannelRolesView = lazyScreen('ChannelRolesView');

export default function ChannelRolesRoute() {
  const params = useLocalSearchParams<Params>();
  return <ChannelRolesView channelId={Number(params.id)} />;
}
