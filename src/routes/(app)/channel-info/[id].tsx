import { Stack, useLocalSearchParams } from 'expo-router';

import type { Params } from '@/navigation/routeParams';
import { lazyScreen } from '@/shell/lazyScreen';

const ChannelInfoView = lazyScreen('ChannelInfoView');

export default function ChannelInfoScreen() {
  const params = useLocalSearchParams<Params>();
  return (
    <>
      <Stack.Screen options={{ title: 'Информация' }} />
      <ChannelInfoView channelId={Number(params.id)} />
    </>
  );
}
