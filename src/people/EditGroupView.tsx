/*
 * Renders NotBuiltYet with the props it receives and adds nothing itself.
 */
import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface EditGroupViewProps {
  roomId: number;
  embedded?: boolean;
  onBack?: () => void;
}

export function EditGroupView(props: EditGroupViewProps) {
  return <NotBuiltYet {...props} />;
}
