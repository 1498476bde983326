import { DirtyBackGuard } from '@/navigation/editors/DirtyBackGuard';
import { useActionSheet } from '@/ui/sheet';
import { CANCEL } from '@/ui/sheet/buttons';

/** Asks whoever is about to leave without a new token; by the time it is asked for, the old one has gone. */
export function TokenGuard({ isNeeded }: { isNeeded: boolean }) {
  const showSheet = useActionSheet();
  const ask = (goOn: () => void) =>
    showSheet(
      'Токен показывается один раз',
      'Скопируйте и сохраните его — восстановить нельзя, только перевыпустить.',
      [{ text: 'Готово', onPress: goOn }, CANCEL],
    );
  return <DirtyBackGuard dirty={isNeeded} onBlocked={ask} />;
}
