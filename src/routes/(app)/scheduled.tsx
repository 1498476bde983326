import { useLocalSearchParams } from 'expo-router';

import { scheduledChatOf, type Params } from '@/navigation/routeParams';
import { lazyScreen } from '@/shell/lazyScreen';

const ScheduledMessagesView = lazyScreen('ScheduledMessagesView');

export default function ScheduledRoute() {
  return <ScheduledMessagesView {...scheduledChatOf(useLocalSearchParams<Params>())} />;
}
