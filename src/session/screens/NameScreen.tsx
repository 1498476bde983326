/*
 * Collects a name, an optional surname and, where invitations are enabled, an invitation key, and
 * registers the confirmed phone number with them. The phone comes from the auth state and the code
 * from the route parameters; without both, the screen redirects to the phone step. The invitation
 * settings load in the background and decide whether the key field appears and whether it must be
 * filled. Refusals go through the shared `auth.error`, which is cleared on each edit and when the
 * screen loses focus.
 */
import { Redirect, useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { StyleSheet, View, type TextInput } from 'react-native';

import { PROFILE_NAME_MAX } from '@/lib/fieldLimits';
import { keepTrying } from '@/lib/keepTrying';
import { markPlace } from '@/navigation/place';
import { useParams } from '@/navigation/useParams';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Button } from '@/ui/controls/Button';
import { FormField } from '@/ui/controls/FormField';
import { theme } from '@/ui/theme';

import { consumePendingInviteKey, peekPendingInviteKey } from '../invitations/pendingKey';
import { getInviteConfig, type InviteConfig } from '../invitations/requests';
import { registerWithName } from '../signIn';
import { authActions } from '../slice';
import { AuthForm, AuthNote } from './AuthForm';
import { useFieldFocus } from './useFieldFocus';
import { useInviteKey } from './useInviteKey';

export function NameScreen() {
  const dispatch = useAppDispatch();
  const { code } = useParams();
  const { phone, error } = useAppSelector(({ auth }) => auth);
  const [name, setName] = useState('');
  const [surname, setSurname] = useState('');
  const [key, setKey] = useInviteKey('register');
  const [invitations, setInvitations] = useState<InviteConfig | null>(null);
  const [busy, setBusy] = useState(false);
  const nameField = useRef<TextInput>(null);
  const surnameField = useRef<TextInput>(null);
  const keyField = useRef<TextInput>(null);
  useFieldFocus(nameField);

  // The return value of keepTrying becomes the cleanup of the effect, and `decided` tells it
  // whether this answer settles the matter.
  useEffect(
    () =>
      keepTrying(async (isWanted) => {
        const answer = await getInviteConfig();
        // The answer may come when the effect has already been cleaned up.
        if (isWanted()) setInvitations(answer);
        return answer.decided;
      }),
    [],
  );

  // The returned function runs on leaving the screen. The phone screen shows the same
  // `auth.error`, so a refusal left there would turn up under the phone number.
  useFocusEffect(useCallback(() => () => void dispatch(authActions.setError(null)), [dispatch]));

  // Opened by its address, without a confirmed code.
  if (!phone || !code) return <Redirect href="/(auth)/phone" />;

  // While the settings are still null this is false, so slow settings don't block a registration.
  const needsKey = invitations?.registrationNeedsKey === true;
  // Blank text counts as empty: a name of two spaces disables the button. With a required key,
  // "Олег" and an empty key give false; with an optional one, true.
  const canSubmit = name.trim() !== '' && (key.trim() !== '' || !needsKey) && !busy;

  const submit = async () => {
    // The keyboard's submit key calls this too, past the disabled state of the button.
    if (!canSubmit) return;
    setBusy(true);
    const isStillHere = markPlace();
    // Read before the request, because a link can bring another key while it runs; what is
    // consumed after success is the key as it stood here.
    const pendingKey = peekPendingInviteKey();
    // The key state may be filled from a link even though no key field is shown; then it isn't
    // sent. registerWithName trims it and drops a blank one.
    const inviteKey = invitations?.enabled ? key : undefined;
    const result = await dispatch(
      registerWithName(phone, code, name.trim(), surname.trim(), inviteKey),
    );
    setBusy(false);
    if (result.ok) {
      consumePendingInviteKey(pendingKey);
    } else if (isStillHere()) {
      // Set only while the user is still here: the cleanup on blur has already run for a screen
      // that was left, and nothing there would clear this text.
      dispatch(authActions.setError(result.message));
      const answer = await getInviteConfig();
      // Without a connection it names none, and the key that was typed would be lost.
      if (answer.enabled) setInvitations(answer);
    }
  };

  // Wraps a setter so that editing a field also removes the refusal, which was about the old
  // input.
  const changing = (set: (text: string) => void) => (text: string) => {
    set(text);
    dispatch(authActions.setError(null));
  };

  return (
    <AuthForm back title="Как вас зовут?" text="Это имя увидят другие участники чатов.">
      <View style={styles.fields}>
        <FormField
          ref={nameField}
          value={name}
          onChangeText={changing(setName)}
          onSubmitEditing={() => surnameField.current?.focus()}
          placeholder="Имя"
          maxLength={PROFILE_NAME_MAX}
          autoCapitalize="words"
          autoComplete="given-name"
          returnKeyType="next"
        />
        <FormField
          ref={surnameField}
          value={surname}
          onChangeText={changing(setSurname)}
          onSubmitEditing={() => (keyField.current ? keyField.current.focus() : submit())}
          placeholder="Фамилия (необязательно)"
          maxLength={PROFILE_NAME_MAX}
          autoCapitalize="words"
          autoComplete="family-name"
          returnKeyType={invitations?.enabled ? 'next' : 'done'}
        />
        {invitations?.enabled && (
          <FormField
            ref={keyField}
            value={key}
            onChangeText={changing(setKey)}
            onSubmitEditing={submit}
            placeholder={needsKey ? 'Ключ приглашения' : 'Ключ приглашения (необязательно)'}
            autoCapitalize="characters"
            autoCorrect={false}
            autoComplete="off"
            returnKeyType="done"
          />
        )}
      </View>
      <AuthNote>{error}</AuthNote>
      <Button label="Продолжить" busy={busy} disabled={!canSubmit} onPress={submit} />
    </AuthForm>
  );
}

const styles = StyleSheet.create({ fields: { gap: theme.space.md } });
