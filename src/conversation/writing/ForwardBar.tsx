/*
 * Shows how many messages wait to be forwarded, and hides while a message is edited, without
 * dropping them. One message is previewed by its text, several by the names of their authors.
 */
import { quotedPreviewText } from '@/messages/labels';
import { messagesActions } from '@/messages/slice';
import type { Message } from '@/messages/types';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import type { RootState } from '@/store/types';
import { messagesLabel } from '@/ui/format/plural';

import { knownAuthorName } from '../authors';
import type { Writing } from './useWriting';
import { BarSlot, PreviewBar } from '../bars/PreviewBar';

/** Heads the band at the bottom while messages wait to be forwarded. */
export function ForwardBar({ writing: { forwards, editing } }: { writing: Writing }) {
  const dispatch = useAppDispatch();
  const authors = useAppSelector((state) => authorsOf(state, forwards));
  return (
    <BarSlot>
      {forwards.length > 0 && !editing && (
        <PreviewBar
          title={`Пересылка · ${messagesLabel(forwards.length)}`}
          preview={forwards.length > 1 ? authors : quotedPreviewText(forwards[0])}
          cancelLabel="Отменить пересылку"
          onCancel={() => dispatch(messagesActions.forwardCleared())}
        />
      )}
    </BarSlot>
  );
}

const authorsOf = (state: RootState, forwards: readonly Message[]) => {
  // Authors are named as in the chat the messages come from, not the one they go to.
  const source = state.messages.pendingForward?.fromKey;
  if (!source) return '';
  const names = forwards.map(
    (message) => knownAuthorName(state, message, source) || 'Пользователь',
  );
  // Equal names merge, so two unknown authors give one 'Пользователь'. The result is a string,
  // which useAppSelector compares by value, so an unchanged list causes no new render.
  return [...new Set(names)].join(', ');
};
