import { requireNativeModule } from 'expo';
import { AppRegistry, AppState } from 'react-native';

import type { CallNeed } from './keepRunning.types';

interface CallKeeper {
  startTask(name: string): Promise<number>;
  holdMedia(): Promise<boolean>;
  releaseMedia(): Promise<boolean>;
}

const TASK = 'CallInProgress';
const MEDIA: CallNeed = 'timers and media';

let need: CallNeed = 'nothing';
let task = Promise.resolve();
let finishTask = () => {};

// The phone lets timers run as long as this goes on.
AppRegistry.registerHeadlessTask(TASK, () => () => task);

const ask = async (work: (keeper: CallKeeper) => Promise<unknown>) => {
  try {
    await work(requireNativeModule<CallKeeper>('CallKeeper'));
  } catch {
    // Then the call goes on only while the app is in front.
  }
};

const holdMedia = () => ask((keeper) => keeper.holdMedia());

// Only an app in front may take hold, and only of what the user has allowed, maybe just now.
AppState.addEventListener('change', (state) => {
  if (state === 'active' && need === MEDIA) void holdMedia();
});

/** Android stops timers in the background, and takes microphone and camera from an app that isn't in front. */
export const keepRunning = (next: CallNeed) => {
  const before = need;
  need = next;
  if (before === next) return;
  if (before === 'nothing') {
    task = new Promise((resolve) => (finishTask = resolve));
    void ask((keeper) => keeper.startTask(TASK));
  }
  if (next === 'nothing') finishTask();
  if (next === MEDIA) void holdMedia();
  else if (before === MEDIA) void ask((keeper) => keeper.releaseMedia());
};
