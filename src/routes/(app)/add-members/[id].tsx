import { useLocalSearchParams } from 'expo-router';

import type { Params } from '@/navigation/routeParams';
import { AddMembersView } from '@/people/AddMembersView';

export default function AddMembersRoute() {
  const params = useLocalSearchParams<Params>();
  return <AddMembersView roomId={Number(params.id)} />;
}
