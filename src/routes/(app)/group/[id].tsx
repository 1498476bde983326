import { Stack, useLocalSearchParams } from 'expo-router';

import { GroupProfileView } from '@/people/GroupProfileView';
import type { Params } from '@/navigation/routeParams';

export default function GroupProfileScreen() {
  const params = useLocalSearchParams<Params>();
  return (
    <>
      <Stack.Screen options={{ headerShown: false }} />
      <GroupProfileView roomId={Number(params.id)} />
    </>
  );
}
