import { Stack, useLocalSearchParams } from 'expo-router';

import { BotInfoView } from '@/bots/BotInfoView';
import type { Params } from '@/navigation/routeParams';

export default function BotInfoScreen() {
  const params = useLocalSearchParams<Params>();
  return (
    <>
      <Stack.Screen options={{ title: 'О боте' }} />
      <BotInfoView botId={Number(params.id)} from={params.from} />
    </>
  );
}
