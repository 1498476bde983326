/*
 * Passes its props straight to the `NotBuiltYet` placeholder, which it renders.
 */
import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface InvitesViewProps {
  embedded?: boolean;
  onBack?: () => void;
}

export function InvitesView(props: InvitesViewProps) {
  return <NotBuiltYet {...props} />;
}
