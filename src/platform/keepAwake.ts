import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

const TAG = 'recording';

/** While it is on, the screen stays lit without being touched. */
export const keepAwake = (isOn: boolean) =>
  isOn ? activateKeepAwakeAsync(TAG) : deactivateKeepAwake(TAG);
