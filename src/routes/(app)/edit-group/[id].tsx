import { useLocalSearchParams } from 'expo-router';

import type { Params } from '@/navigation/routeParams';
import { lazyScreen } from '@/shell/lazyScreen';

const EditGroupView = lazyScreen('EditGroupView');

export default function EditGroupRoute() {
  const params = useLocalSearchParams<Params>();
  return <EditGroupView roomId={Number(params.id)} />;
}
