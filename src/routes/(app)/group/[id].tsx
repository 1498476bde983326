import { Stack, useLocalSearchParams } from 'expo-router';

import type { Params } from '@/navigation/routeParams';
import { GroupProfileView } from '@/people/GroupProfileView';

export default function GroupProfileScreen() {
  const params = useLocalSearchParams<Params>();
  return (
    <>
      <Stack.Screen options={{ headerShown: false }} />
      <GroupProfileView roomId={Number(params.id)} />
    </>
  );
}
