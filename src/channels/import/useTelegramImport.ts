/*
 * Holds what the import form shows: the typed link, the last error and the import's status.
 * Starting and stopping go through one runner, which asks for the status after either of them,
 * while polling repeats that question as long as the screen is watched and connected. The status
 * comes from these questions alone, not from the answer to a start or stop.
 */
import { useEffect, useRef, useState } from 'react';

import { useIsWatched } from '@/navigation/useIsWatched';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { useOneAtATime } from '@/ui/useOneAtATime';

import { poll } from './poll';
import {
  getTelegramImportStatus,
  startTelegramImport,
  stopTelegramImport,
  type ChannelImportStatus,
} from './telegramImport';

/**
 * Counted from an answer, not from its question: if answers take 2 seconds, questions are 5
 * seconds apart.
 */
const PAUSE_MS = 3000;

const FAILURE = 'Не удалось запустить импорт. Попробуйте позже.';

/**
 * Codes that aren't listed, such as 'NETWORK', and a refusal without a code fall back to FAILURE.
 */
const START_ERRORS = new Map([
  ['BAD_LINK', 'Не похоже на ссылку публичного канала. Пример: vash_kanal'],
  ['FORBIDDEN', 'Импорт может запускать только владелец или админ канала.'],
  ['CHANNEL_NOT_FOUND', 'Канал не найден.'],
  ['LIMIT', 'Достигнут лимит ботов — удалите неиспользуемого бота и попробуйте снова.'],
  ['IMPORT_API', 'Сервис импорта временно недоступен. Попробуйте позже.'],
]);

export const useTelegramImport = (channelId: number) => {
  const dispatch = useAppDispatch();
  const { status, look } = useStatus(channelId);
  const [link, setLink] = useState('');
  const [error, setError] = useState<string | null>(null);

  // Starting and stopping wait for one another.
  const [run, isBusy] = useOneAtATime(async (act: () => Promise<void>) => {
    await act();
    // Also after a failure: only the answer may have been lost.
    look();
  });

  // Only the request gets the trimmed link. The field is compared with the untrimmed text, or a
  // link typed with a space after it would never be cleared.
  const start = async () => {
    setError(null);
    const { ok, code } = await dispatch(startTelegramImport(channelId, link.trim()));
    if (!ok) setError(START_ERRORS.get(code) ?? FAILURE);
    // What was written meanwhile stays.
    else setLink((present) => (present === link ? '' : present));
  };

  return {
    link,
    changeLink: (text: string) => {
      setLink(text);
      setError(null);
    },
    error,
    status,
    isBusy,
    start: () => void run(start),
    // The outcome isn't read here: after a failed stop, the next status still shows the import as
    // running.
    stop: () => void run(async () => void (await dispatch(stopTelegramImport(channelId)))),
  };
};

/** How the import stands, for as long as somebody looks; null when there is none. */
const useStatus = (channelId: number) => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  const isWanted = useIsWatched() && isConnected;
  // Stays as it was while polling pauses, so the card doesn't vanish when the connection drops.
  const [status, setStatus] = useState<ChannelImportStatus | null>(null);
  const polling = useRef<ReturnType<typeof poll>>(null);
  useEffect(() => {
    if (!isWanted) return undefined;
    const ask = () => dispatch(getTelegramImportStatus(channelId));
    const begun = poll(ask, setStatus, PAUSE_MS);
    polling.current = begun;
    // Stopping also drops an answer still on its way, so one about a former channel can't reach
    // setStatus.
    return () => {
      polling.current = null;
      begun.stop();
    };
  }, [dispatch, isWanted, channelId]);
  // Does nothing while no polling is under way; its next start asks at once anyway.
  return { status, look: () => polling.current?.askNow() };
};
