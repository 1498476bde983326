import { useLocalSearchParams } from 'expo-router';

import type { Params } from '@/navigation/routeParams';
import { EditGroupView } from '@/people/EditGroupView';

export default function EditGroupRoute() {
  const params = useLocalSearchParams<Params>();
  return <EditGroupView roomId={Number(params.id)} />;
}
