import { useLocalSearchParams } from 'expo-router';

import type { Params } from '@/navigation/routeParams';
import { lazyScreen } from '@/shell/lazyScreen';

const UserProfileView = lazyScreen('UserProfileView');

export default function UserProfileScreen() {
  const params = useLocalSearchParams<Params>();
  return <UserProfileView userId={Number(params.id)} handle={params.handle} />;
}
