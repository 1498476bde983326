/*
 * Wraps the whole app in its providers and puts `Gate` innermost, so that all the screens can
 * reach the store, the theme, the text scale and the action sheets. The store lies outside the
 * theme, and the status bar inside the theme whose mode it reads.
 */
import { StyleSheet } from 'react-native';
import { Provider } from 'react-redux';

import { GestureRoot } from '@/platform/gestureRoot';
import { KeyboardProvider } from '@/platform/typing/keyboardViews';
import { noteWindowSize } from '@/platform/windowSize';
import { store } from '@/store/store';
import { noteTouch } from '@/ui/layout/touchSeries';
import { ActionSheetProvider, AwaitedOverlay } from '@/ui/sheet';
import { TextScaleProvider } from '@/ui/text';
import { ThemeProvider } from '@/ui/theme';

import { Gate } from './Gate';
import { lazyOverlay } from './lazyScreen';
import { ThemedStatusBar } from './ThemedStatusBar';

/**
 * Made once, outside the component: created during a render, it would be a new component type each
 * time, and React would remount it.
 */
const SheetOverlay = lazyOverlay('SheetOverlay', AwaitedOverlay);

export function RootLayout() {
  // React Native asks capture handlers from the outermost view inwards, so `noteTouch` hears of a
  // touch before the views below. If it returned true, the root would take the touch from them.
  return (
    <GestureRoot
      style={styles.fill}
      onLayout={noteWindowSize}
      onStartShouldSetResponderCapture={noteTouch}
    >
      <KeyboardProvider>
        <Provider store={store}>
          <ThemeProvider>
            <TextScaleProvider>
              <ThemedStatusBar />
              <ActionSheetProvider Overlay={SheetOverlay}>
                <Gate />
              </ActionSheetProvider>
            </TextScaleProvider>
          </ThemeProvider>
        </Provider>
      </KeyboardProvider>
    </GestureRoot>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
