import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface EditUsernameViewProps {
  embedded?: boolean;
  onBack?: () => void;
}

export function EditUsernameView(props: EditUsernameViewProps) {
  return <NotBuiltYet {...props} />;
}
