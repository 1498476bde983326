import { useLocalSearchParams } from 'expo-router';

import { ScheduledMessagesView } from '@/messages/scheduled/ScheduledMessagesView';
import { scheduledChatOf, type Params } from '@/navigation/routeParams';

export default function ScheduledRoute() {
  return <ScheduledMessagesView {...scheduledChatOf(useLocalSearchParams<Params>())} />;
}
