import { BackHandler } from 'react-native';

/** The latest handler gets every back press until it is removed; nobody below hears of them. */
export function onHardwareBack(handler: () => void) {
  const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
    handler();
    return true;
  });
  return () => subscription.remove();
}

/** For what the back key leaves alone: there is no Escape key. */
export const onEscape = (_handler: () => void) => () => {};
