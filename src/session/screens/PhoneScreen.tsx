/*
 * Takes a phone number and gets a confirmation code sent to it by SMS or by a call. The SMS path
 * first asks whether a captcha is required and, if so, sends the request only with the token that
 * the captcha yields; the call path skips that question. A code that was sent leads to the code
 * screen, while failures are shown from the shared `auth.error`.
 */
import { router, useFocusEffect } from 'expo-router';
import { useCallback, useState, useSyncExternalStore } from 'react';
import { StyleSheet } from 'react-native';

import { captureError } from '@/lib/clientLog';
import { config } from '@/lib/config';
import { markPlace } from '@/navigation/place';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Button } from '@/ui/controls/Button';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { captchaRequired } from '../captcha/captchaRequired';
import { SmartCaptcha } from '../captcha/SmartCaptcha';
import { onPendingInviteKey, peekPendingInviteKey } from '../invitations/pendingKey';
import { formatInviteCode } from '../invitations/rules';
import { toE164 } from '../phoneNumber';
import { requestCode } from '../signIn';
import { CAPTCHA_UNAVAILABLE, type CodeChannel } from '../signInTexts';
import { authActions } from '../slice';
import { AuthForm, AuthNote } from './AuthForm';
import { PhoneField } from './PhoneField';

export function PhoneScreen() {
  const dispatch = useAppDispatch();
  const error = useAppSelector(({ auth }) => auth.error);
  // Subscribed rather than read once, so a key that a link brings while the screen is open appears
  // at once.
  const inviteKey = useSyncExternalStore(onPendingInviteKey, peekPendingInviteKey);
  const [text, setText] = useState('');
  const [busy, setBusy] = useState(false);
  // Keeps the number along with the site key: the code goes to the number the captcha was asked
  // for, whatever the field holds by then.
  const [captcha, setCaptcha] = useState<{ siteKey: string; phone: string } | null>(null);
  const phone = toE164(text);
  // `phone` is null as long as the text doesn't convert to a full number, which keeps both buttons
  // disabled.
  const canSend = phone !== null && !busy;

  const setError = (message: string | null) => dispatch(authActions.setError(message));

  const begin = () => {
    setBusy(true);
    setError(null);
  };

  // Clears the previous error first, since requestCode leaves its own reason in `auth.error` when
  // it returns false.
  const send = async (to: string, channel: CodeChannel, token?: string) => {
    begin();
    // Taken before the wait, so that a user who has moved elsewhere meanwhile isn't pulled to the
    // code screen.
    const isStillHere = markPlace();
    const isSent = await dispatch(requestCode(to, channel, token));
    // Stays busy until the user comes back, so that a second press does nothing.
    if (!isSent) setBusy(false);
    else if (isStillHere()) router.push('/(auth)/code');
  };
  // Coming back from the code screen is what releases the buttons after a successful send.
  useFocusEffect(useCallback(() => setBusy(false), []));

  const getCode = async () => {
    if (!canSend) return;
    begin();
    const isStillHere = markPlace();
    const needed = await dispatch(captchaRequired(phone));
    // Released before the branches: `send` sets it again, and an open or closed captcha must not
    // leave the form locked.
    setBusy(false);
    // On 'offline' the reason is already in `auth.error`, so there is nothing to add.
    if (!isStillHere() || needed === 'offline') return;
    // Null means that no captcha is needed; an object without a site key means that one is needed
    // but can't be shown.
    if (!needed) await send(phone, 'sms');
    else if (needed.siteKey) setCaptcha({ siteKey: needed.siteKey, phone });
    else setError(CAPTCHA_UNAVAILABLE);
  };

  return (
    <AuthForm
      title="Ваш номер телефона"
      text="Мы отправим SMS с кодом подтверждения на этот номер."
    >
      {inviteKey !== null && (
        <Text color="accent" size={15} weight="medium" style={styles.inviteKey}>
          Ключ приглашения принят: {formatInviteCode(inviteKey)}
        </Text>
      )}
      <PhoneField
        value={text}
        onChangeText={(typed) => {
          setText(typed);
          setError(null);
        }}
        onSubmit={getCode}
      />
      <AuthNote>{error}</AuthNote>
      <Button label="Получить код" busy={busy} disabled={!canSend} onPress={getCode} />
      <Button
        kind="text"
        label="Позвонить вместо SMS"
        disabled={!canSend}
        onPress={() => phone && send(phone, 'call')}
      />
      {captcha && (
        <SmartCaptcha
          visible
          siteKey={captcha.siteKey}
          testMode={config.smartCaptchaTestMode}
          onVerify={(token) => {
            // Closed before sending, because a token counts once; another try has to pass a new
            // captcha.
            setCaptcha(null);
            void send(captcha.phone, 'sms', token);
          }}
          onClose={() => setCaptcha(null)}
          onError={(failure) => {
            setCaptcha(null);
            captureError(failure, 'captcha');
            setError(CAPTCHA_UNAVAILABLE);
          }}
        />
      )}
    </AuthForm>
  );
}

const styles = StyleSheet.create({
  inviteKey: { textAlign: 'center', marginBottom: theme.space.lg },
});
