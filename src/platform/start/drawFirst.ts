import { AppRegistry } from 'react-native';

/** The phone wants to know what to draw before the script has ended. */
export const drawFirst = (draw: () => void, _fonts: Promise<void>) => draw();

/**
 * A push, too, starts the script, and hours may pass until somebody opens the app. The phone asks for the root
 * when it makes a screen, right after the script or then; so this runs with each new one.
 */
export const beforeScreen = (run: () => void) =>
  AppRegistry.setComponentProviderInstrumentationHook((provideRoot) => {
    run();
    return provideRoot();
  });
