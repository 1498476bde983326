import { SplashScreen, Stack, ThemeProvider, useSegments } from 'expo-router';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';

import { useKnownPlace } from '@/navigation/place';
import { stackSwipeBackOptions } from '@/navigation/stackSwipeBackOptions';
import { useAppSelector } from '@/store/hooks';
import { useDismissActionSheet } from '@/ui/sheet';
import { useTheme } from '@/ui/theme';
import { WindowProvider } from '@/ui/window/WindowProvider';

import { BelowCall } from './BelowCall';
import { useIconsReady } from './iconFonts';
import { lazyOverlay, loadScreens } from './lazyScreen';
import { Splash } from './Splash';
import { useNavigationTheme } from './useNavigationTheme';
import { useNotedScreens } from './useNotedScreens';
import { usePushOpening } from './usePushOpening';

const CallOverlay = lazyOverlay('CallOverlay');
const ClipPlayback = lazyOverlay('ClipPlayback');
const DissolveOverlay = lazyOverlay('DissolveOverlay');
const FloatingVideoNote = lazyOverlay('FloatingVideoNote');
const InAppNotificationBanner = lazyOverlay('InAppNotificationBanner');

void SplashScreen.preventAutoHideAsync();

/** What an open menu offers is about the chats of the user who opened it. */
const useSheetsEndingWithSession = () => {
  const dismiss = useDismissActionSheet();
  const isSignedOut = useAppSelector(({ auth }) => auth.userId === null);
  useEffect(() => {
    if (isSignedOut) dismiss();
  }, [isSignedOut, dismiss]);
};

/** Until it is known what the user may see, and on the way there. */
const useIsStarting = () => {
  const [group]: string[] = useSegments();
  return useAppSelector(({ auth: { phase, jwt }, chats }) => {
    if (phase === 'unknown') return true;
    const isConnecting = phase === 'authenticating';
    // A code that is being checked may be wrong, and then its screen is needed again.
    if (group === '(auth)') return (isConnecting || phase === 'authenticated') && jwt !== null;
    // The chats kept from the last time are there at once.
    return isConnecting && !(group === '(app)' && chats.loaded);
  });
};

/** Holds the screens, with everything that is drawn above them. */
export function Gate() {
  const { color } = useTheme();
  const navigationTheme = useNavigationTheme();
  const hasIcons = useIconsReady();
  const isStarting = useIsStarting();
  const isOffline = useAppSelector(({ connection }) => connection.status === 'error');
  useSheetsEndingWithSession();
  useNotedScreens();
  useKnownPlace();
  usePushOpening();
  useEffect(() => {
    if (hasIcons) SplashScreen.hide();
  }, [hasIcons]);
  const isShown = !isStarting && hasIcons;
  useEffect(() => {
    if (isShown) loadScreens();
  }, [isShown]);

  return (
    <View style={[styles.fill, { backgroundColor: color.bg }]}>
      <BelowCall>
        <ClipPlayback />
        <WindowProvider>
          <ThemeProvider value={navigationTheme}>
            <Stack screenOptions={{ headerShown: false, ...stackSwipeBackOptions }} />
          </ThemeProvider>
          <InAppNotificationBanner />
          <FloatingVideoNote />
          <DissolveOverlay />
        </WindowProvider>
      </BelowCall>
      <CallOverlay />
      {!isShown && <Splash offline={isOffline} />}
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
