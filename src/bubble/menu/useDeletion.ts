import type { RefObject } from 'react';

import { deleteMessage } from '@/messages/requests';
import { useAppDispatch } from '@/store/hooks';

import { dissolveMessage } from '../dissolve/dissolveMessage';
import type { BubbleViews, MessageListHandle } from '../types';

/** The event that takes the message away may come after the answer. */
const EVENT_MS = 1000;

/** Deletes messages once their bubbles have turned to dust. */
export const useDeletion = (
  list: RefObject<Pick<MessageListHandle, 'rememberOffset' | 'forgetOffset'> | null>,
  views: BubbleViews,
) => {
  const dispatch = useAppDispatch();

  const dissolve = async (id: number) => {
    const { bubbleNodes, bubbleSnapNodes } = views;
    const bringBack = await dissolveMessage(id, bubbleNodes.get(id), bubbleSnapNodes.get(id));
    void dispatch(deleteMessage(id)).then((isDeleted) => {
      if (!isDeleted) list.current?.forgetOffset();
      setTimeout(bringBack, EVENT_MS);
    });
  };
  return async (ids: readonly number[]) => {
    list.current?.rememberOffset();
    await Promise.all(ids.map(dissolve));
  };
};
