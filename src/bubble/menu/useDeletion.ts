/*
 * Dissolves the bubbles first, then deletes their messages, and brings a bubble back if its
 * deletion fails. The list's offset is remembered once, before any bubble goes.
 */
import type { RefObject } from 'react';

import { deleteMessage } from '@/messages/deletion';
import { useAppDispatch } from '@/store/hooks';

import { dissolveMessage } from '../dissolve/dissolveMessage';
import type { BubbleViews, MessageListHandle } from '../types';

/** Deletes messages once their bubbles have turned to dust. */
export const useDeletion = (
  list: RefObject<Pick<MessageListHandle, 'rememberOffset' | 'forgetOffset'> | null>,
  views: BubbleViews,
) => {
  const dispatch = useAppDispatch();

  const dissolve = async (id: number) => {
    const { bubbleNodes, bubbleSnapNodes } = views;
    const bringBack = await dissolveMessage(id, bubbleNodes.get(id), bubbleSnapNodes.get(id));
    // Not awaited: the promise given to the caller settles when the bubbles have dissolved, not
    // when the messages are deleted.
    void dispatch(deleteMessage(id)).then((isGone) => {
      if (isGone) return;
      list.current?.forgetOffset();
      bringBack();
    });
  };
  return async (ids: readonly number[]) => {
    list.current?.rememberOffset();
    await Promise.all(ids.map(dissolve));
  };
};
