/*
 * Holds the state behind a bot's settings and sends each change to the server. What the server has
 * confirmed lives in saved, with entries, the privacy wish and a new token kept beside it.
 * Requests run through attempt, which reports failures; those that must lock the form go through
 * attemptAlone, which adds the busy flag. Facts from useOwnBots are merged into saved too, which
 * makes up for lost answers. Deleting only sets a flag, and an effect leaves once the screen has
 * focus.
 */
import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useRef, useState } from 'react';

import type { Outcome } from '@/lib/request';
import { pickAndUploadAvatar } from '@/media/avatar/pickAndUploadAvatar';
import { markPlace } from '@/navigation/place';
import { useHandleAvailability } from '@/people/handles/useHandleAvailability';
import { dismissKeyboard } from '@/platform/typing/keyboard';
import { useAppDispatch } from '@/store/hooks';
import { useKeyboardSafeSheet } from '@/ui/sheet';
import { useEntries } from '@/ui/useEntries';

import { botEditorSeed, type BotEditorSeed } from '../botEditorRoute';
import { changedTexts, type BotTexts } from './botForm';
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
  /** As the server last confirmed it. */
  const [saved, setSaved] = useState(seed);
  const { name, about, description } = saved;
  const { form, changes, enter } = useEntries<BotTexts>({ name, about, description });
  const texts = changedTexts(changes, form);
  const [isBusy, setBusy] = useState(false);
  const [isPhotoBusy, setPhotoBusy] = useState(false);
  /** How the switch was last set, until the server has said whether it stays so. */
  const [wish, showWish] = useState<{ privacy: boolean } | null>(null);
  // Code after an await still sees the wish of its own render; the ref gives it the newest one.
  const latestWish = useRef(wish);
  const setWish = (next: typeof wish) => {
    latestWish.current = next;
    showWish(next);
  };
  /** Stays in memory, and only until the user has seen it. */
  const [token, setToken] = useState<string | null>(null);
  /** The one so far may be dead already, and nobody has seen the new one. */
  const [isTokenDue, setTokenDue] = useState(false);
  const [isDeleted, setDeleted] = useState(false);
  const handle = useHandleAvailability('bot', saved.handle);

  // Merges into the newest state, so two answers arriving close together don't undo each other.
  const confirm = (facts: Partial<BotEditorSeed>) => setSaved((now) => ({ ...now, ...facts }));

  // Another device may have changed the bot, or an answer was lost: then what was asked for may still be done.
  useOwnBots(
    (bots) => {
      const bot = bots?.find(({ id }) => id === botId);
      // A bot missing from the list changes nothing here: the editor stays open with what it has.
      if (!bot) return;
      const facts = botEditorSeed(bot);
      // A handle the user has begun to change is left alone; one that still equals the saved
      // handle follows the server.
      if (handle.value === saved.handle) handle.reset(facts.handle);
      confirm(facts);
    },
    isBusy || isPhotoBusy || wish !== null,
  );

  const isFocused = useIsFocused();
  const close = useEffectEvent(leave);
  useEffect(() => {
    if (isDeleted && isFocused) close();
  }, [isDeleted, isFocused]);

  /** `act` gives nothing when there was nothing to do. */
  const attempt = async (failure: string, act: () => Promise<Outcome | undefined>) => {
    // Taken before the request, so that a failure isn't shown after the user has gone elsewhere.
    const isStillHere = markPlace();
    const outcome = await act();
    if (outcome && !outcome.ok && isStillHere()) showSheet(failure, botErrorText(outcome.code));
  };

  /** One at a time, and the whole form waits for it. */
  const attemptAlone = (failure: string, act: () => Promise<Outcome | undefined>) =>
    attempt(failure, async () => {
      dismissKeyboard();
      setBusy(true);
      const outcome = await act();
      setBusy(false);
      return outcome;
    });

  const changePhoto = (failure: string, choose: () => Promise<string | null>) =>
    attempt(failure, async () => {
      setPhotoBusy(true);
      // Null ends it without a request or an error, while an empty string is a real value that
      // removePhoto sends to clear the avatar. That is why the checks compare with null and not
      // for truth.
      const avatar = await choose();
      const answer = avatar === null ? undefined : await dispatch(setBotAvatar(botId, avatar));
      if (avatar !== null && answer?.ok) confirm({ avatar });
      setPhotoBusy(false);
      return answer;
    });

  return {
    saved,
    form,
    texts,
    handle,
    token,
    isBusy,
    isTokenDue,
    isPhotoBusy,
    privacy: wish?.privacy ?? saved.privacy,
    enter,
    forgetToken: () => setToken(null),

    saveName: () =>
      attemptAlone('Не удалось сохранить', async () => {
        const answer = await dispatch(setBotName(botId, form.name.trim()));
        if (answer.ok) {
          // The name as the server gives it back goes into the form as well as into saved, so the
          // two agree even if it differs from what was sent.
          enter({ name: answer.name });
          confirm({ name: answer.name });
        }
        return answer;
      }),

    saveHandle: () =>
      attemptAlone('Не удалось сохранить', async () => {
        const answer = await dispatch(setBotHandle(botId, handle.value));
        if (answer.ok) {
          confirm({ handle: answer.handle });
          handle.reset(answer.handle);
        }
        return answer;
      }),

    saveTexts: () =>
      attemptAlone('Не удалось сохранить', async () => {
        if (!texts) return undefined;
        const answer = await dispatch(setBotDescription(botId, texts));
        if (answer.ok) confirm(texts);
        return answer;
      }),

    choosePhoto: () => changePhoto('Не удалось сохранить', () => dispatch(pickAndUploadAvatar())),
    removePhoto: () => changePhoto('Не удалось изменить', () => Promise.resolve('')),

    setPrivacy: (privacy: boolean) =>
      attempt('Не удалось изменить', async () => {
        // A new object for each press, told apart by identity. After off, on, off the first and
        // third wishes are both false, yet only the answer to the third clears the wish.
        const own = { privacy };
        setWish(own);
        const answer = await dispatch(setBotPrivacy(botId, privacy));
        // Without a wish, a later press has been answered already.
        if (latestWish.current && answer.ok) confirm(own);
        if (latestWish.current === own) setWish(null);
        return answer;
      }),

    renewToken: () =>
      attemptAlone('Ошибка', async () => {
        // Raised before the request goes out, because the old token can die before an answer
        // arrives.
        setTokenDue(true);
        const renewed = await dispatch(rotateBotToken(botId));
        if (renewed.ok) setToken(renewed.token);
        // Stays up only when no answer was heard. A refusal lowers it, and so does success, where
        // the token screen brings its own guard.
        setTokenDue(renewed.unheard);
        return renewed;
      }),

    remove: () =>
      attemptAlone('Ошибка', async () => {
        const deletion = await dispatch(deleteBot(botId));
        if (deletion.ok) {
          // Lowered so that the guard doesn't hold the user back over a bot that is gone. The
          // effect that leaves runs only after this has been rendered.
          setTokenDue(false);
          setDeleted(true);
        }
        return deletion;
      }),
  };
};
