import { useLocalSearchParams } from 'expo-router';

import type { Params } from '@/navigation/routeParams';
import { lazyScreen } from '@/shell/lazyScreen';

const ChannelImportView = lazyScreen('ChannelImportView');

export default function ChannelImportRoute() {
  const params = useLocalSearchParams<Params>();
  return <ChannelImportView channelId={Number(params.id)} />;
}
