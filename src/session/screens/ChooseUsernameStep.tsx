import { Stack, useIsFocused, useRouter } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';

import { HandleField } from '@/people/handles/HandleField';
import { usernameNote } from '@/people/handles/usernameNote';
import { useUsernameForm } from '@/people/handles/useUsernameForm';
import { useAppDispatch } from '@/store/hooks';
import { Button } from '@/ui/controls/Button';

import { completeOnboarding, onboardingLeft } from '../onboarding';
import { AuthForm, AuthNote } from './AuthForm';

/** Invites a new user to take a username, once. */
export function ChooseUsernameStep() {
  const dispatch = useAppDispatch();
  const router = useRouter();
  const { entry, canSave, isSaving, onChangeText, save } = useUsernameForm();
  const [isSaved, setSaved] = useState(false);

  useEffect(() => {
    void dispatch(completeOnboarding());
  }, [dispatch]);

  const enter = () => {
    dispatch(onboardingLeft());
    // The chats lie beneath, or what the user came for.
    if (router.canGoBack()) router.back();
    else router.replace('/(app)/(tabs)');
  };

  const saveAndEnter = async () => {
    if (await save()) setSaved(true);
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

  const [note, noteColor] = usernameNote(entry) ?? [];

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
        value={entry.value}
        onChangeText={onChangeText}
        onSubmitEditing={saveAndEnter}
        accessibilityLabel="Имя пользователя"
        returnKeyType="done"
        autoFocus
      />
      <AuthNote color={noteColor}>{note}</AuthNote>
      <Button label="Продолжить" busy={isSaving} disabled={!canSave} onPress={saveAndEnter} />
      <Button kind="text" label="Пропустить" disabled={isSaving} onPress={enter} />
    </AuthForm>
  );
}
