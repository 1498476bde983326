/*
 * Runs the steps of a resume strictly one after another: connect, load the chat list, catch up the
 * focused chat, let the app draw, then sweep the other chats. Each step writes its duration into
 * one shared record, while a stall probe runs alongside from start to end. Success and failure
 * both stop the probe and send a report.
 */
import { loadTimeline } from '@/chats/timeline';
import { capturePerf } from '@/lib/clientLog';
import { Messenger } from '@/lib/messenger';
import { warnBg } from '@/lib/warnBg';
import { parseChatKey } from '@/store/chatKey';
import type { AppThunk } from '@/store/types';

import { catchUpChat } from './catchUpChat';
import { startStallProbe } from './stallProbe';
import { syncOnReconnect } from './syncOnReconnect';

/** Lets the app draw between two pieces of work. */
const yieldToUi = () => new Promise<void>((resolve) => setTimeout(resolve, 0));

/** Brings the app up to date after a while in the background, and reports how long each step took. */
export const resumeForeground = (): AppThunk<Promise<void>> => async (dispatch, getState) => {
  const { jwt } = getState().auth;
  if (!jwt) return;
  const startedAt = Date.now();
  const stopProbe = startStallProbe();
  const times = { reconnectMs: 0, timelineMs: 0, tailMs: 0, deferredMs: 0, sweepMs: 0 };
  // The step has already been started when it is passed in; this only measures the wait for it. If
  // it rejects, its time stays 0 and the steps after it don't run.
  const timed = async <Result>(name: keyof typeof times, step: Promise<Result> | undefined) => {
    const stepStartedAt = Date.now();
    const result = await step;
    times[name] = Date.now() - stepStartedAt;
    return result;
  };

  try {
    await timed('reconnectMs', Messenger.authenticated(jwt));
    // Has to be read before the timeline is loaded, which may add rows.
    const listRowsBefore = getState().chats.items.size;
    await timed('timelineMs', dispatch(loadTimeline({ catchUp: true })));
    const { focused } = getState().chats;
    if (focused) {
      const { chatId, chatType } = parseChatKey(focused.key);
      // The sweep may leave it out.
      await timed('tailMs', dispatch(catchUpChat(chatId, chatType)));
    }
    await timed('deferredMs', yieldToUi());
    const sweep = await timed('sweepMs', dispatch(syncOnReconnect()));
    capturePerf('resume', {
      ...times,
      totalMs: Date.now() - startedAt,
      sweptChats: sweep?.swept,
      sweepSkipped: sweep?.skipped,
      hadFocusedChat: !!focused,
      ...stopProbe(),
      listRowsBefore,
    });
  } catch (error) {
    // A failed report has no times for the pause and the sweep.
    const { reconnectMs, timelineMs, tailMs } = times;
    const totalMs = Date.now() - startedAt;
    capturePerf('resume', {
      reconnectMs,
      timelineMs,
      tailMs,
      totalMs,
      ...stopProbe(),
      failed: true,
    });
    warnBg('resumeForeground', error);
  }
};
