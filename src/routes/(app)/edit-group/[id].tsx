import { useLocalSearchParams } from 'expo-router';

import { EditGroupView } from '@/people/EditGroupView';
import type { Params } from '@/navigation/routeParams';

export default function EditGroupRoute() {
  const params = useLocalSearchParams<Params>();
  return <EditGroupView roomId={Number(params.id)} />;
}
