import { EmptyNote } from '@/ui/layout/EmptyNote';

/** Where a link leads to a channel that doesn't exist any more. */
export const NoChannel = () => <EmptyNote isAlone icon="radio" text="Канал не найден" />;
