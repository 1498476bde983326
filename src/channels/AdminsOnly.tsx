import { EmptyNote } from '@/ui/layout/EmptyNote';

/** Stands where only those in charge of a channel have anything to do. */
export const AdminsOnly = () => (
  <EmptyNote isAlone icon="lock" text="Раздел доступен только владельцу и администраторам канала" />
);
