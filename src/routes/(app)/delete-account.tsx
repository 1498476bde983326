import { DeleteAccountView } from '@/bots-settings/DeleteAccountView';

export default function DeleteAccountRoute() {
  return <DeleteAccountView />;
}
