import { activateKeepAwakeAsync, deactivateKeepAwake } from 'expo-keep-awake';

/** While it is on under any tag, the screen stays lit without being touched. */
export const keepAwake = (tag: string, isOn: boolean) =>
  isOn ? activateKeepAwakeAsync(tag) : deactivateKeepAwake(tag);
