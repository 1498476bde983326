import { Stack, useLocalSearchParams } from 'expo-router';

import { ChannelInfoView } from '@/channels/ChannelInfoView';
import type { Params } from '@/navigation/routeParams';

export default function ChannelInfoScreen() {
  const params = useLocalSearchParams<Params>();
  return (
    <>
      <Stack.Screen options={{ title: 'Информация' }} />
      <ChannelInfoView channelId={Number(params.id)} />
    </>
  );
}
