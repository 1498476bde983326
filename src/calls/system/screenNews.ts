/** What the phone's own call screen tells besides its calls. */
import { warnBg } from '@/lib/warnBg';
import { loadCallScreen } from '@/platform/calls/callScreen';
import type { CallScreen } from '@/platform/calls/callScreen.types';

const SPEAKER = 'builtInSpeaker';

/** Asks it once it is there. */
const listenTo = (tag: string, subscribe: (screen: CallScreen) => () => void) => {
  let hasStopped = false;
  let stop: (() => void) | undefined;
  loadCallScreen().then(
    (screen) => {
      if (!hasStopped) stop = subscribe(screen);
    },
    (error) => warnBg(tag, error),
  );
  return () => {
    hasStopped = true;
    stop?.();
  };
};

/** The phone got another address for rings. */
export const onVoipTokenUpdated = (listener: () => void) =>
  listenTo('systemCall.tokenCallback', (screen) => screen.onVoipTokenUpdated(listener));

/** Tells after each change whether the phone's loudspeaker is on, whoever has switched it. */
export const onSystemAudioRouteChanged = (listener: (speakerOn: boolean) => void) =>
  listenTo('systemCall.onSystemAudioRouteChanged', (screen) =>
    screen.onAudioRouteChanged(({ currentRoute }) =>
      listener(currentRoute.outputs.some(({ portType }) => portType === SPEAKER)),
    ),
  );
