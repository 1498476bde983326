/*
 * Shows the invites view, which takes nothing from the route.
 */
import { InvitesView } from '@/settings/InvitesView';

export default function InvitesRoute() {
  return <InvitesView />;
}
