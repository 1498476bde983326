import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useReducer, useRef, useState } from 'react';
import { AppState } from 'react-native';

import { keepTrying } from '@/lib/keepTrying';
import { getUsers } from '@/people/requests';
import {
  generateInviteKeys,
  getInviteKeys,
  type InviteKeysReply,
} from '@/session/invitations/requests';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { useOneAtATime } from '@/ui/useOneAtATime';

export const MINT_COUNT = 5;

interface MintFault {
  text: string;
  /** How many keys there were: if more show up, only the answer was lost. */
  keysBefore: number;
}

/** The user's own keys, as the server last told them; loaded whenever the view comes into sight or the line returns. */
export const useInviteKeys = () => {
  const dispatch = useAppDispatch();
  const isFocused = useIsFocused();
  const isConnected = useAppSelector(selectIsConnected);
  const [reply, setReply] = useState<InviteKeysReply | null>(null);
  const [hasFailed, setFailed] = useState(false);
  const [mintFault, setMintFault] = useState<MintFault | null>(null);
  const asked = useRef(0);
  const shown = useRef(0);
  const [loads, loadAnew] = useReducer((count: number) => count + 1, 0);

  const receive = (turn: number, answer: InviteKeysReply | null) => {
    if (!answer && turn === asked.current) setFailed(true);
    // A newer answer knows more, whichever comes first.
    if (!answer || turn < shown.current) return;
    shown.current = turn;
    setReply(answer);
    const usedBy = answer.keys.flatMap(({ usedBy: id = 0 }) => (id > 0 ? [id] : []));
    if (usedBy.length) void dispatch(getUsers(usedBy));
  };
  const load = async () => {
    const turn = ++asked.current;
    const answer = await getInviteKeys();
    receive(turn, answer);
    return !!answer;
  };

  // Without a connection only for the first time, so that it can say why nothing comes.
  const loadWhenShown = useEffectEvent(async () => (!isConnected && !!reply) || load());
  useEffect(() => {
    if (!isFocused) return undefined;
    return keepTrying(() => loadWhenShown());
  }, [isFocused, isConnected, loads]);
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
      setFailed(false);
      loadAnew();
    },
    mint,
    isMinting,
    mintFault: mintFault?.keysBefore === keys.length ? mintFault.text : null,
  };
};
