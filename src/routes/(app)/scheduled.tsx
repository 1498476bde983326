/*
 * Shows a chat's scheduled messages; this path holds no id, so the chat comes from the parameters.
 */
import { chatOf } from '@/navigation/routeParams';
import { useParams } from '@/navigation/useParams';
import { lazyScreen } from '@/shell/lazyScreen';

const ScheduledMessagesView = lazyScreen('ScheduledMessagesView');

export default function ScheduledRoute() {
  return <ScheduledMessagesView {...chatOf(useParams())} />;
}
