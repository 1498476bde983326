/*
 * Shows the view for editing the username, without any parameters.
 */
import { EditUsernameView } from '@/people/EditUsernameView';

export default function EditUsernameRoute() {
  return <EditUsernameView />;
}
