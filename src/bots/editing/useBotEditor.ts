import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';

import { pickAndUploadAvatar } from '@/media/avatar/pickAndUploadAvatar';
import { useKept } from '@/navigation/editors/useKept';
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

/** What the editor holds and does. All of it lives on when the editor is built anew, answers on their way included. */
export const useBotEditor = (botId: number, seed: BotEditorSeed, leave: () => void) => {
  const editor = `botEditor:${botId}`;
  const dispatch = useAppDispatch();
  const showSheet = useKeyboardSafeSheet();
  const [form, setForm] = useKept(editor, 'form', () => newForm(seed));
  const [isBusy, setBusy] = useKept(editor, 'isBusy', false);
  const [isPhotoBusy, setPhotoBusy] = useKept(editor, 'isPhotoBusy', false);
  /** How the switch was last set, until the server has said whether it stays so. */
  const [wish, setWish] = useKept<{ privacy: boolean } | null>(editor, 'wish', null);
  /** Stays in memory, and only until the user has seen it. */
  const [token, setToken] = useKept<string | null>(editor, 'token', null);
  const [isDeleted, setDeleted] = useKept(editor, 'isDeleted', false);
  const handle = useHandleAvailability('bot', form.saved.handle, editor);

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
    key: editor,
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
        setWish((now) => {
          // Without a wish, a later press has been answered already.
          if (now && !code) confirm(own);
          return now === own ? null : now;
        });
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
