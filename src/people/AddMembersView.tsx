/*
 * Hands its props unchanged to NotBuiltYet, which draws the whole view.
 */
import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface AddMembersViewProps {
  roomId: number;
  embedded?: boolean;
  onBack?: () => void;
}

export function AddMembersView(props: AddMembersViewProps) {
  return <NotBuiltYet {...props} />;
}
