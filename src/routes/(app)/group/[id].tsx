import { useLocalSearchParams } from 'expo-router';

import type { Params } from '@/navigation/routeParams';
import { lazyScreen } from '@/shell/lazyScreen';

const GroupProfileView = lazyScreen('GroupProfileView');

export default function GroupProfileScreen() {
  const params = useLocalSearchParams<Params>();
  return <GroupProfileView roomId={Number(params.id)} />;
}
