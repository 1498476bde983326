import { useLocalSearchParams } from 'expo-router';

import { ChannelImportView } from '@/channels/ChannelImportView';
import type { Params } from '@/navigation/routeParams';

export default function ChannelImportRoute() {
  const params = useLocalSearchParams<Params>();
  return <ChannelImportView channelId={Number(params.id)} />;
}
