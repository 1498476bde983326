/*
 * Handles the server's word that a scheduled message was sent or has failed. Either way `finished`
 * takes the message off the list and shows a banner for its chat; the handlers differ in the text
 * and icon they pass.
 */
import { asId, asText, orNull } from '@/lib/readers';
import { type InAppNotice, inAppNotifyActions } from '@/notifications/banner/slice';
import { chatFields, type ChatRef } from '@/store/chatKey';
import { type EventHandlers, on } from '@/store/onEvent';
import type { AppThunk } from '@/store/types';

import { scheduledActions } from './slice';

interface ScheduledRef extends ChatRef {
  scheduledId: number;
}

const finished =
  (
    { scheduledId, chatId, chatType }: ScheduledRef,
    notice: Pick<InAppNotice, 'fromName' | 'text' | 'icon'>,
  ): AppThunk =>
  (dispatch) => {
    dispatch(scheduledActions.removed(scheduledId));
    // The id is the scheduled id negated: message 12 gets a banner with id -12.
    const shown = { id: -scheduledId, chatId, chatType, avatarUrl: null, ...notice };
    dispatch(inAppNotifyActions.show(shown));
  };

const scheduled = { ...chatFields, scheduledId: asId };

export const scheduledEvents: EventHandlers = {
  scheduledMessageSent: on(scheduled, (message, { dispatch, getState }) => {
    // Must be read before `finished` removes the item. A message this device doesn't hold gives a
    // null text, and the banner is still shown.
    const plain = getState().scheduled.items[message.scheduledId]?.text;
    // The banner decodes what it shows, as messages come encoded.
    const text = plain?.replaceAll('&', '&amp;') ?? null;
    const fromName = 'Отложенное сообщение отправлено';
    dispatch(finished(message, { fromName, text, icon: 'clock' }));
  }),
  scheduledMessageFailed: on(
    { ...scheduled, reason: orNull(asText) },
    ({ reason, ...message }, { dispatch }) => {
      // A missing reason, or one not known here, gets the general text.
      const text =
        reason === 'SEND_REFUSED'
          ? 'Больше нет прав писать в этот чат — сообщение снято'
          : 'Отправить не удалось — сообщение снято';
      const fromName = 'Отложенное сообщение не отправлено';
      dispatch(finished(message, { fromName, text, icon: 'alert-triangle' }));
    },
  ),
};
