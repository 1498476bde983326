import { InvitesView } from '@/bots-settings/InvitesView';

export default function InvitesRoute() {
  return <InvitesView />;
}
