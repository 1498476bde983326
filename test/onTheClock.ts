import { Messenger } from '@/lib/messenger';

/**
 * For tests of when calls send what: takes over the timers, and answers every request at once in the
 * server's place. Gives the requests as they come, as "type callId second".
 */
export const onTheClock = (answer: () => unknown) => {
  vi.useFakeTimers();
  const start = Date.now();
  const sent: string[] = [];
  const note = (_: string, payload: unknown) => {
    const { type, callId } = payload as Record<string, string>;
    sent.push(`${type} ${callId} ${(Date.now() - start) / 1000}`);
  };
  vi.spyOn(Messenger, 'send').mockImplementation(note);
  vi.spyOn(Messenger, 'emit').mockImplementation(async (event, payload) => {
    note(event, payload);
    return answer();
  });
  return sent;
};

export const passSeconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000);
