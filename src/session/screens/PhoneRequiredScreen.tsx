/*
 * Stands between a signed-in user and the chats until the phone number counts as confirmed. The
 * user can either log out, after which the login phase redirects to the phone step, or ask the
 * server again and read the verdict as a note.
 */
import { Redirect } from 'expo-router';
import { useState } from 'react';

import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Button } from '@/ui/controls/Button';

import { logout } from '../logout';
import { recheckPhone, type GateVerdict } from '../recheckPhone';
import { selectShowLogin } from '../selectors';
import { AuthForm, AuthNote } from './AuthForm';

const TEXT = `Переписка доступна только аккаунтам с подтверждённым номером телефона — этого требует закон для чатов ограниченного круга лиц. Комментарии под статьями работают как обычно.

Войдите по номеру телефона: код из SMS или звонка и есть подтверждение.`;

/**
 * The Record type demands an entry for each verdict, so a new one can't be left without a
 * decision. Null shows no note.
 */
const MESSAGES: Record<GateVerdict, string | null> = {
  open: null,
  denied:
    'Телефон всё ещё не подтверждён. Если вы только что его привязали, попробуйте ещё раз через минуту.',
  unknown: 'Не удалось проверить — нет связи с сервером. Попробуйте ещё раз.',
};

/** Holds a user who is signed in, but whose phone number the server doesn't count as confirmed. */
export function PhoneRequiredScreen() {
  // Logging out changes the phase under this screen, so the redirect follows from the state and
  // not from the button's handler.
  return useAppSelector(selectShowLogin) ? (
    <Redirect href="/(auth)/phone" />
  ) : (
    <PhoneRequiredForm />
  );
}

function PhoneRequiredForm() {
  const dispatch = useAppDispatch();
  const [message, setMessage] = useState<string | null>(null);
  // Names the action under way: its own button shows as busy, while both are disabled, so a check
  // and a logout can't be started together.
  const [running, setRunning] = useState<'check' | 'leave' | null>(null);

  // `running` isn't reset here; the form goes away once the phase is a login one.
  const leave = () => {
    setRunning('leave');
    setMessage(null);
    void dispatch(logout());
  };

  const check = async () => {
    setRunning('check');
    setMessage(null);
    // The old note is already gone while the server is asked, so the same verdict twice in a row
    // still shows up as a new answer.
    setMessage(MESSAGES[await dispatch(recheckPhone())]);
    setRunning(null);
  };

  return (
    <AuthForm title="Нужен подтверждённый телефон" text={TEXT}>
      <Button
        label="Войти по номеру телефона"
        busy={running === 'leave'}
        disabled={running !== null}
        onPress={leave}
      />
      <Button
        kind="text"
        label="Проверить снова"
        busy={running === 'check'}
        disabled={running !== null}
        onPress={check}
      />
      <AuthNote>{message}</AuthNote>
    </AuthForm>
  );
}
