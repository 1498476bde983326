import { useLocalSearchParams } from 'expo-router';

import type { Params } from '@/navigation/routeParams';
import { lazyScreen } from '@/shell/lazyScreen';

const BotInfoView = lazyScreen('BotInfoView');

export default function BotInfoScreen() {
  const params = useLocalSearchParams<Params>();
  return <BotInfoView botId={Number(params.id)} />;
}
