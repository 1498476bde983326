/*
 * Shows the calls as a tab, so unlike `recent-calls` it passes no way back.
 */
import { CallsView } from '@/calls/CallsView';

export default function CallsScreen() {
  return <CallsView />;
}
