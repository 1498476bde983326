/*
 * Takes the code sent to the phone and confirms it as soon as the last digit is in, without a
 * button. `change` feeds `submit`, which acts on the verdict only if its attempt is still the
 * current one. The phone number and the error come from the store, while the digits and the busy
 * state live here and start afresh whenever the screen gains focus.
 */
import { Redirect, router, useFocusEffect } from 'expo-router';
import { useCallback, useRef, useState } from 'react';

import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Button } from '@/ui/controls/Button';

import { goAuthBack } from './AuthBackHeader';
import { confirmCode } from '../signIn';
import { authActions } from '../slice';
import { AuthForm, AuthNote } from './AuthForm';
import { CODE_LENGTH, CodeField } from './CodeField';

export function CodeScreen() {
  const dispatch = useAppDispatch();
  const { phone, error } = useAppSelector(({ auth }) => auth);
  const [code, setCode] = useState('');
  const [busy, setBusy] = useState(false);
  /** Moves on when the screen comes and goes too, so that late verdicts find nobody waiting. */
  const attempt = useRef(0);

  useFocusEffect(
    useCallback(() => {
      attempt.current++;
      setCode('');
      setBusy(false);
      return () => {
        attempt.current++;
        dispatch(authActions.setError(null));
      };
    }, [dispatch]),
  );

  // Opened by its address, without a code under way.
  if (!phone) return <Redirect href="/(auth)/phone" />;

  const submit = async (digits: string) => {
    setBusy(true);
    // If focus made the counter 1, this attempt is 2. Leaving the screen makes it 3, so
    // `isAwaited` turns false for good, both here and inside `confirmCode`.
    const mine = ++attempt.current;
    const isAwaited = () => mine === attempt.current;
    const result = await dispatch(confirmCode(phone, digits, isAwaited));
    if (!isAwaited()) return;
    // Otherwise another screen is on its way, and the code is done with.
    if (result.verdict === 'needName') {
      // `busy` stays set, so nothing more can be typed here; coming back to the screen clears it.
      router.push({ pathname: '/(auth)/name', params: { code: digits } });
    } else if (result.verdict === 'error') {
      setBusy(false);
      dispatch(authActions.setError(result.message));
      // Emptied so that the next four digits start a new attempt.
      setCode('');
    }
  };

  const change = (digits: string) => {
    if (busy) return;
    dispatch(authActions.setError(null));
    setCode(digits);
    // Passes the digits on, as `code` still holds the old value until the next render.
    if (digits.length === CODE_LENGTH) void submit(digits);
  };

  return (
    <AuthForm back title="Введите код" text={`Код отправлен на ${phone}`}>
      <CodeField value={code} onChangeText={change} />
      <AuthNote busy={busy}>{error}</AuthNote>
      <Button kind="text" label="Изменить номер" onPress={goAuthBack} />
    </AuthForm>
  );
}
