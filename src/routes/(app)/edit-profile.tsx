/*
 * Shows the view for editing the profile, without any parameters.
 */
import { EditProfileView } from '@/settings/EditProfileView';

export default function EditProfileRoute() {
  return <EditProfileView />;
}
