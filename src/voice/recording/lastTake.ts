import { setPlaybackAudioMode } from '../audioSession';

/** Of any chat, voice or video. */
let lastEnd: Promise<unknown> = Promise.resolve();

/** The next take waits for this: the phone's sound follows the last of them. */
export const untilLastTakeEnded = () => lastEnd;

/** With the end of a take, the phone is set up for playing again. */
export const endTake = <Result>(ending: Promise<Result>) => {
  const ended = ending.finally(() => void setPlaybackAudioMode());
  lastEnd = ended.catch(() => {});
  return ended;
};
