import { BackHandler, type NativeEventSubscription } from 'react-native';

type Handler = () => void;

let handlers: Handler[] = [];
let subscription: NativeEventSubscription | undefined;

const press = () => {
  handlers.at(-1)?.();
  return true;
};

const keep = (next: Handler[]) => {
  handlers = next;
  // Anew each time, so that it stays above the router's own.
  subscription?.remove();
  subscription = next.length ? BackHandler.addEventListener('hardwareBackPress', press) : undefined;
};

const forget = (handler: Handler) => () => keep(handlers.filter((other) => other !== handler));

/** The latest handler gets every back press until it is removed; nobody below hears of them. */
export function onHardwareBack(handler: Handler) {
  keep([...handlers, handler]);
  return forget(handler);
}

/** The same for what lies beneath everything that hears of the key, however late it begins to listen. */
export function onHardwareBackBeneath(handler: Handler) {
  keep([handler, ...handlers]);
  return forget(handler);
}

/** For what the back key leaves alone: there is no Escape key. */
export const onEscape = (_handler: Handler) => () => {};
