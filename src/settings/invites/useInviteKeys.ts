import { useIsFocused } from 'expo-router';
import { useEffect, useReducer, useState } from 'react';
import { AppState } from 'react-native';

import { keepTrying } from '@/lib/keepTrying';
import { getUsers } from '@/people/requests';
import { askForInviteKeys, generateInviteKeys } from '@/session/invitations/requests';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import type { AppThunk } from '@/store/types';
import { useAnswer } from '@/store/useAnswer';
import { useOneAtATime } from '@/ui/useOneAtATime';

export const MINT_COUNT = 5;

interface MintFault {
  text: string;
  /** How many keys there were: if more show up, only the answer was lost. */
  keysBefore: number;
}

/** With the names of those who have used them. */
const loadInviteKeys = (): AppThunk<ReturnType<typeof askForInviteKeys>> => async (dispatch) => {
  const reply = await askForInviteKeys();
  const usedBy = reply.answer?.keys.flatMap(({ usedBy: id = 0 }) => (id > 0 ? [id] : []));
  if (usedBy?.length) void dispatch(getUsers(usedBy));
  return reply;
};

/** The user's own keys, as the server last told them; loaded whenever the view comes into sight or the line returns. */
export const useInviteKeys = () => {
  const dispatch = useAppDispatch();
  const isFocused = useIsFocused();
  const isConnected = useAppSelector(selectIsConnected);
  const { answer: reply, hasFailed, reload, forgetFailure } = useAnswer(loadInviteKeys);
  const [mintFault, setMintFault] = useState<MintFault | null>(null);
  const [loads, loadAnew] = useReducer((count: number) => count + 1, 0);

  useEffect(() => {
    if (!isFocused) return undefined;
    return keepTrying(reload);
  }, [isFocused, isConnected, loads, reload]);
  useEffect(() => {
    // Whoever has shared a key elsewhere comes back to see whether it was used.
    const returns = AppState.addEventListener('change', (state) => {
      if (state === 'active') loadAnew();
    });
    return () => returns.remove();
  }, []);

  const keys = reply?.keys ?? [];
  const [mint, isMinting] = useOneAtATime(async () => {
    setMintFault(null);
    const minted = await dispatch(generateInviteKeys(MINT_COUNT, keys));
    if (!minted.ok) {
      const text = minted.code === 'NETWORK' ? 'Сеть недоступна' : 'Не удалось сгенерировать';
      setMintFault({ text, keysBefore: keys.length });
    }
    loadAnew();
  });

  return {
    reply,
    hasFailed,
    retry: () => {
      forgetFailure();
      loadAnew();
    },
    mint,
    isMinting,
    mintFault: mintFault?.keysBefore === keys.length ? mintFault.text : null,
  };
};
