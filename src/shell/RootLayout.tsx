import { StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';

import { KeyboardProvider } from '@/platform/typing/keyboardViews';
import { store } from '@/store/store';
import { noteTouch } from '@/ui/layout/touchSeries';
import { ActionSheetProvider } from '@/ui/sheet';
import { TextScaleProvider } from '@/ui/text';
import { ThemeProvider } from '@/ui/theme';

import { Gate } from './Gate';
import { ThemedStatusBar } from './ThemedStatusBar';

export function RootLayout() {
  return (
    <GestureHandlerRootView style={styles.fill} onStartShouldSetResponderCapture={noteTouch}>
      <KeyboardProvider>
        <Provider store={store}>
          <SafeAreaProvider>
            <ThemeProvider>
              <TextScaleProvider>
                <ThemedStatusBar />
                <ActionSheetProvider>
                  <Gate />
                </ActionSheetProvider>
              </TextScaleProvider>
            </ThemeProvider>
          </SafeAreaProvider>
        </Provider>
      </KeyboardProvider>
    </GestureHandlerRootView>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
