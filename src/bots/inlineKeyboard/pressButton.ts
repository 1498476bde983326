import type { AppThunk } from '@/store/types';

import { beginCallback, endCallback, type ButtonPosition } from './callbackFlight';
import { failureNotice, sendBotCallback } from './sendBotCallback';

/** Gives what the user is to be told. Does nothing while a button of the message waits for its bot. */
export const pressButton =
  (
    messageId: number,
    callbackData: string,
    position: ButtonPosition,
  ): AppThunk<Promise<string | null>> =>
  async (dispatch) => {
    if (!beginCallback(messageId, position)) return null;
    try {
      const answer = await dispatch(sendBotCallback(messageId, callbackData));
      return answer?.toast ?? (answer?.error ? failureNotice(answer.error) : null);
    } finally {
      endCallback(messageId);
    }
  };
