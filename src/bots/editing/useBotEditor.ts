import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { pickAndUploadAvatar } from '@/media/avatar/pickAndUploadAvatar';
import { markPlace } from '@/navigation/place';
import { useHandleAvailability } from '@/people/handles/useHandleAvailability';
import { dismissKeyboard } from '@/platform/typing/keyboard';
import { useAppDispatch } from '@/store/hooks';
import { useKeyboardSafeSheet } from '@/ui/sheet';

import { botEditorSeed, type BotEditorSeed } from '../botEditorRoute';
import { changedTexts, newForm, withConfirmed, type BotForm } from './botForm';
import { botErrorText } from '../errorTexts';
import {
  deleteBot,
  rotateBotToken,
  setBotAvatar,
  setBotDescription,
  setBotHandle,
  setBotName,
  setBotPrivacy,
} from '../requests';
import { useOwnBots } from '../useOwnBots';

/** What the editor holds and does. */
export const useBotEditor = (botId: number, seed: BotEditorSeed, leave: () => void) => {
  const dispatch = useAppDispatch();
  const showSheet = useKeyboardSafeSheet();
  const [form, setForm] = useState(() => newForm(seed));
  const [isBusy, setBusy] = useState(false);
  const [isPhotoBusy, setPhotoBusy] = useState(false);
  /** How the switch was last set, until the server has said whether it stays so. */
  const [wish, showWish] = useState<{ privacy: boolean } | null>(null);
  const latestWish = useRef(wish);
  const setWish = (next: typeof wish) => {
    latestWish.current = next;
    showWish(next);
  };
  /** Stays in memory, and only until the user has seen it. */
  const [token, setToken] = useState<string | null>(null);
  const [isDeleted, setDeleted] = useState(false);
  const handle = useHandleAvailability('bot', form.saved.handle);

  const confirm = (facts: Partial<BotEditorSeed>) => setForm((now) => withConfirmed(now, facts));
  const enter = (texts: Partial<BotForm['entered']>) =>
    setForm(({ saved, entered }) => ({ saved, entered: { ...entered, ...texts } }));

  // Another device may have changed the bot, or an answer was lost: then what was asked for may still be done.
  useOwnBots(
    (bots) => {
      const bot = bots?.find(({ id }) => id === botId);
      if (!bot) return;
      const facts = botEditorSeed(bot);
      if (handle.value === form.saved.handle) handle.reset(facts.handle);
      confirm(facts);
    },
    isBusy || isPhotoBusy || wish !== null,
  );

  const isFocused = useIsFocused();
  const close = useEffectEvent(leave);
  useEffect(() => {
    if (isDeleted && isFocused) close();
  }, [isDeleted, isFocused]);

  /** `act` gives the code of what went wrong, if anything. */
  const attempt = async (failure: string, act: () => Promise<string | null>) => {
    const isStillHere = markPlace();
    const code = await act();
    if (code && isStillHere()) showSheet(failure, botErrorText(code));
  };

  /** One at a time, and the whole form waits for it. */
  const attemptAlone = (failure: string, act: () => Promise<string | null>) =>
    attempt(failure, async () => {
      dismissKeyboard();
      setBusy(true);
      const code = await act();
      setBusy(false);
      return code;
    });

  const changePhoto = (failure: string, choose: () => Promise<string | null>) =>
    attempt(failure, async () => {
      setPhotoBusy(true);
      const avatar = await choose();
      const code = avatar === null ? null : await dispatch(setBotAvatar(botId, avatar));
      if (avatar !== null && !code) confirm({ avatar });
      setPhotoBusy(false);
      return code;
    });

  return {
    form,
    handle,
    token,
    isBusy,
    isPhotoBusy,
    privacy: wish?.privacy ?? form.saved.privacy,
    enter,
    forgetToken: () => setToken(null),

    saveName: () =>
      attemptAlone('Не удалось сохранить', async () => {
        const answer = await dispatch(setBotName(botId, form.entered.name.trim()));
        if (!answer.ok) return answer.error;
        const { name } = answer;
        enter({ name });
        confirm({ name });
        return null;
      }),

    saveHandle: () =>
      attemptAlone('Не удалось сохранить', async () => {
        const answer = await dispatch(setBotHandle(botId, handle.value));
        if (!answer.ok) return answer.error;
        confirm({ handle: answer.handle });
        handle.reset(answer.handle);
        return null;
      }),

    saveTexts: () =>
      attemptAlone('Не удалось сохранить', async () => {
        const texts = changedTexts(form);
        if (!texts) return null;
        const code = await dispatch(setBotDescription(botId, texts));
        if (!code) confirm(texts);
        return code;
      }),

    choosePhoto: () => changePhoto('Не удалось сохранить', () => dispatch(pickAndUploadAvatar())),
    removePhoto: () => changePhoto('Не удалось изменить', () => Promise.resolve('')),

    setPrivacy: (privacy: boolean) =>
      attempt('Не удалось изменить', async () => {
        const own = { privacy };
        setWish(own);
        const code = await dispatch(setBotPrivacy(botId, privacy));
        // Without a wish, a later press has been answered already.
        if (latestWish.current && !code) confirm(own);
        if (latestWish.current === own) setWish(null);
        return code;
      }),

    renewToken: () =>
      attemptAlone('Ошибка', async () => {
        const answer = await dispatch(rotateBotToken(botId));
        if (!answer.ok) return answer.error;
        setToken(answer.token);
        return null;
      }),

    remove: () =>
      attemptAlone('Ошибка', async () => {
        const code = await dispatch(deleteBot(botId));
        if (!code) setDeleted(true);
        return code;
      }),
  };
};
