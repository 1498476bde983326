/*
 * Leaves all drawing to NotBuiltYet, passing its props on untouched.
 */
import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface GroupProfileViewProps {
  roomId: number;
  embedded?: boolean;
  onBack?: () => void;
}

export function GroupProfileView(props: GroupProfileViewProps) {
  return <NotBuiltYet {...props} />;
}
