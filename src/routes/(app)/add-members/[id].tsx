import { useLocalSearchParams } from 'expo-router';

import type { Params } from '@/navigation/routeParams';
import { lazyScreen } from '@/shell/lazyScreen';

const AddMembersView = lazyScreen('AddMembersView');

export default function AddMembersRoute() {
  const params = useLocalSearchParams<Params>();
  return <AddMembersView roomId={Number(params.id)} />;
}
