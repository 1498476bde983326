import { Stack, useIsFocused, useRouter } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';

import { HandleField } from '@/people/handles/HandleField';
import { loadMyUsername, setUsername } from '@/people/handles/requests';
import { handleStatusReason, usernameErrorText } from '@/people/handles/rules';
import { useHandleAvailability } from '@/people/handles/useHandleAvailability';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Button } from '@/ui/controls/Button';
import type { ThemeColorName } from '@/ui/theme';

import { completeOnboarding, onboardingLeft } from '../onboarding';
import { AuthForm, AuthNote } from './AuthForm';

/** Invites a new user to take a username, once. */
export function ChooseUsernameStep() {
  const dispatch = useAppDispatch();
  const router = useRouter();
  const myHandle = useAppSelector(({ auth }) => auth.handle);
  const { value, status, localError, canSave, onChange, reset } = useHandleAvailability(
    'user',
    myHandle ?? '',
    'chooseUsername',
  );
  const [hasTyped, setHasTyped] = useState(false);
  const [isSaving, setSaving] = useState(false);
  const [isSaved, setSaved] = useState(false);
  const [failure, setFailure] = useState<string | null>(null);

  useEffect(() => {
    void dispatch(completeOnboarding());
    void dispatch(loadMyUsername());
  }, [dispatch]);

  const fillIn = useEffectEvent(() => {
    if (myHandle && !hasTyped) reset(myHandle);
  });
  useEffect(() => fillIn(), [myHandle]);

  const enter = () => {
    dispatch(onboardingLeft());
    // The chats lie beneath, or what the user came for.
    if (router.canGoBack()) router.back();
    else router.replace('/(app)/(tabs)');
  };

  const save = async () => {
    if (!canSave || isSaving) return;
    setSaving(true);
    setFailure(null);
    const code = await dispatch(setUsername(value));
    setSaving(false);
    if (code === null) setSaved(true);
    else setFailure(code);
  };

  // A push may have opened a chat above it meanwhile: then it waits for the way back.
  const isOnTop = useIsFocused();
  const enterOnce = useEffectEvent(enter);
  useEffect(() => {
    if (!isSaved || !isOnTop) return;
    // The router has to finish the way back first.
    const timer = setTimeout(() => enterOnce());
    return () => clearTimeout(timer);
  }, [isSaved, isOnTop]);

  const caption = (): [string | null, ThemeColorName] => {
    if (failure) return [usernameErrorText(failure), 'danger'];
    if (status === 'available') return ['Свободно', 'online'];
    if (status === 'checking') return ['Проверяем…', 'textMuted'];
    const reason = handleStatusReason(status);
    return [reason ? usernameErrorText(reason) : localError, 'danger'];
  };
  const [captionText, captionColor] = caption();

  return (
    <AuthForm
      title="Придумайте имя пользователя"
      text="По нему вас смогут найти в мессенджере. Его можно изменить позже в настройках."
    >
      <Stack.Screen
        options={{
          title: 'Имя пользователя',
          headerBackVisible: false,
          headerLeft: () => null,
          gestureEnabled: false,
        }}
      />
      <HandleField
        value={value}
        onChangeText={(text) => {
          setHasTyped(true);
          setFailure(null);
          onChange(text);
        }}
        onSubmitEditing={save}
        accessibilityLabel="Имя пользователя"
        returnKeyType="done"
        autoFocus
      />
      <AuthNote color={captionColor}>{captionText}</AuthNote>
      <Button label="Продолжить" busy={isSaving} disabled={!canSave} onPress={save} />
      <Button kind="text" label="Пропустить" disabled={isSaving} onPress={enter} />
    </AuthForm>
  );
}
