import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface EditProfileViewProps {
  embedded?: boolean;
  onBack?: () => void;
}

export function EditProfileView(props: EditProfileViewProps) {
  return <NotBuiltYet {...props} />;
}
