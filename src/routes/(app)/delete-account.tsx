/*
 * Shows the view for deleting the account, with nothing from the route.
 */
import { DeleteAccountView } from '@/settings/DeleteAccountView';

export default function DeleteAccountRoute() {
  return <DeleteAccountView />;
}
