import { EditProfileView } from '@/bots-settings/EditProfileView';

export default function EditProfileRoute() {
  return <EditProfileView />;
}
