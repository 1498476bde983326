/*
 * Asks for an invitation key and offers two ways on: redeeming it or logging out. `running` tells
 * which of them is under way and locks both buttons meanwhile. Errors are read from the store, and
 * typing clears them.
 */
import { Redirect } from 'expo-router';
import { useState } from 'react';

import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Button } from '@/ui/controls/Button';
import { FormField } from '@/ui/controls/FormField';

import { consumePendingInviteKey, peekPendingInviteKey } from '../invitations/pendingKey';
import { redeemAndEnter } from '../invitations/redeemAndEnter';
import { logout } from '../logout';
import { selectShowLogin } from '../selectors';
import { authActions } from '../slice';
import { AuthForm, AuthNote } from './AuthForm';
import { useInviteKey } from './useInviteKey';

/** Holds a user who is signed in, but may not enter without an invitation key. */
export function InviteScreen() {
  // The form is a component of its own, so its hooks don't run at all when the visitor is sent to
  // sign in.
  return useAppSelector(selectShowLogin) ? <Redirect href="/(auth)/phone" /> : <InviteForm />;
}

function InviteForm() {
  const dispatch = useAppDispatch();
  const error = useAppSelector(({ auth }) => auth.error);
  const [key, setKey] = useInviteKey('entry');
  const [running, setRunning] = useState<'enter' | 'leave' | null>(null);
  // A key of spaces alone counts as none.
  const canEnter = key.trim() !== '' && !running;

  const enter = async () => {
    // The keyboard's own key calls this too, and the button's `disabled` doesn't hold it back.
    if (!canEnter) return;
    setRunning('enter');
    // Read before the wait, so that the key named to `consumePendingInviteKey` is the one that was
    // pending when this attempt began, even if another arrives meanwhile.
    const pendingKey = peekPendingInviteKey();
    await dispatch(redeemAndEnter(key.trim()));
    consumePendingInviteKey(pendingKey);
    setRunning(null);
  };

  const leave = () => {
    // Never set back: both buttons stay locked until the form goes away.
    setRunning('leave');
    void dispatch(logout());
  };

  return (
    <AuthForm
      title="Нужен ключ приглашения"
      text="Вход в Зелори пока по приглашениям. Введите ключ, который вам прислали."
    >
      <FormField
        value={key}
        onChangeText={(text) => {
          setKey(text);
          dispatch(authActions.setError(null));
        }}
        onSubmitEditing={enter}
        placeholder="Ключ приглашения"
        autoCapitalize="characters"
        autoCorrect={false}
        autoComplete="off"
        autoFocus
        returnKeyType="go"
      />
      <AuthNote>{error}</AuthNote>
      <Button label="Войти" busy={running === 'enter'} disabled={!canEnter} onPress={enter} />
      <Button
        kind="text"
        label="Выйти"
        busy={running === 'leave'}
        disabled={running !== null}
        onPress={leave}
      />
    </AuthForm>
  );
}
