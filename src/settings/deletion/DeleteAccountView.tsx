/*
 * Warns the user and deletes the account once that has been confirmed in a sheet. `useDeletion`
 * holds the flow: `confirm` opens the sheet, its button starts `run`, and `run` either goes on to
 * `leave`, which logs out, or shows the notice that fits the outcome. One busy flag covers both
 * the request and the logout, and the button shows it.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';

import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { logout } from '@/session/logout';
import { useAppDispatch } from '@/store/hooks';
import { untilLogout } from '@/store/sameSession';
import { Card } from '@/ui/cards';
import { Button } from '@/ui/controls/Button';
import { useContentCap } from '@/ui/layout/Screen';
import { useActionSheet } from '@/ui/sheet';
import { CANCEL, confirmButtons } from '@/ui/sheet/buttons';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { deleteAccount, type DeleteAccountOutcome } from './requests';

interface DeleteAccountViewProps {
  embedded?: boolean;
  onBack?: () => void;
}

export function DeleteAccountView({ embedded = false, onBack }: DeleteAccountViewProps) {
  const column = useContentCap();
  const { isBusy, confirm } = useDeletion();
  return (
    <PaneOrScreen title="Удаление аккаунта" embedded={embedded} onBack={onBack}>
      <ScrollView contentContainerStyle={[column, styles.column]}>
        <Text role="heading" size={22} weight="bold" style={styles.text}>
          Удалить аккаунт мессенджера?
        </Text>
        <Text muted style={styles.text}>
          Это действие необратимо. Восстановить переписку, контакты и @имя пользователя будет
          нельзя.
        </Text>
        <Card>
          <Button
            kind="text"
            color="danger"
            label="Удалить аккаунт"
            busy={isBusy}
            onPress={confirm}
          />
        </Card>
      </ScrollView>
    </PaneOrScreen>
  );
}

/** What the user is told when the account is still there, or may be. */
const NOTICES: Record<
  Exclude<DeleteAccountOutcome, 'deleted' | 'already-deleted'>,
  [title: string, message: string]
> = {
  pending: ['Удаление уже выполняется', 'Подождите немного и проверьте ещё раз.'],
  unauthorized: ['Сессия недействительна', 'Аккаунт не удалён. Войдите заново и повторите.'],
  offline: [
    'Нет связи',
    'Аккаунт не тронут — запрос не отправлен. Попробуйте, когда появится сеть.',
  ],
  'no-answer': [
    'Ответ не пришёл',
    'Связь прервалась. Удаление могло уже начаться — если оно прошло, вас выведет из аккаунта. Можно повторить: повтор безопасен.',
  ],
  failed: ['Не удалось удалить аккаунт', 'Попробуйте ещё раз — повторный запрос безопасен.'],
};

const useDeletion = () => {
  const dispatch = useAppDispatch();
  const showSheet = useActionSheet();
  const [isBusy, setBusy] = useState(false);

  /** The sign-in screens then take the place of this one. */
  const leave = async (adviceOnFailure: string) => {
    // `run` has set this already when it leads here, but the "sign in again" button comes after
    // the flag was cleared. Success doesn't clear it, since this screen is about to go; only a
    // failed logout gives the button back.
    setBusy(true);
    try {
      await dispatch(logout());
    } catch {
      setBusy(false);
      showSheet('Не удалось выйти', adviceOnFailure);
    }
  };

  const run = async () => {
    // Has to be taken before the request, so that a logout during the wait is noticed afterwards.
    const isSameSession = untilLogout();
    setBusy(true);
    const outcome = await dispatch(deleteAccount());
    // The server signs out all devices of a deleted account, also one that its answer hasn't reached.
    if (!isSameSession()) return;
    // Both outcomes mean that the account is gone, so the local session must end too. Returning
    // here also narrows `outcome` to the keys of `NOTICES`; a new outcome won't compile until it
    // has a notice or is handled here.
    if (outcome === 'deleted' || outcome === 'already-deleted') {
      return leave('Аккаунт удалён. Выйдите вручную в настройках.');
    }
    setBusy(false);
    const signInAgain = () => void leave('Выйдите вручную в настройках и войдите заново.');
    // Offered for `unauthorized` alone, where repeating the request under the same sign-in
    // wouldn't help. The other notices pass `undefined` and leave the buttons to the sheet.
    const buttons = [{ text: 'Войти заново', onPress: signInAgain }, CANCEL];
    showSheet(...NOTICES[outcome], outcome === 'unauthorized' ? buttons : undefined);
  };

  const confirm = () =>
    showSheet(
      'Удалить аккаунт?',
      'Это действие необратимо — восстановить переписку и контакты будет нельзя.',
      confirmButtons('Удалить аккаунт', () => void run()),
    );

  return { isBusy, confirm };
};

const { space } = theme;

const styles = StyleSheet.create({
  column: { gap: space.lg, padding: space.lg },
  text: { marginHorizontal: space.sm },
});
