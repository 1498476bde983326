import { NotBuiltYet } from '@/ui/layout/NotBuiltYet';

export interface UserProfileViewProps {
  userId: number;
  handle?: string;
  /** Where the user came from: "chat" or nothing. */
  from?: string;
  embedded?: boolean;
  onBack?: () => void;
}

export function UserProfileView(props: UserProfileViewProps) {
  return <NotBuiltYet {...props} />;
}
