import { useLocalSearchParams } from 'expo-router';

import { AddMembersView } from '@/people/AddMembersView';
import type { Params } from '@/navigation/routeParams';

export default function AddMembersRoute() {
  const params = useLocalSearchParams<Params>();
  return <AddMembersView roomId={Number(params.id)} />;
}
