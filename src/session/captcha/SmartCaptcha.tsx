/*
 * Shows a captcha page in a modal and turns what the page reports into a token or an error for the
 * caller. The page and its state exist only while the modal is visible, so each showing starts
 * afresh. Messages pass through the bridge's parser and either mark the widget as drawn or hand
 * over the token. An empty site key, a page error and a load that takes 15 seconds all end in one
 * failure state, which an effect reports. Nothing here hides the modal; that is up to the caller,
 * through `visible`.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { ActivityIndicator, Modal, StyleSheet, View, type ModalProps } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { Pressable } from '@/platform/Pressable';
import { WebPage } from '@/platform/webPage';
import { Text } from '@/ui/text';
import { useTheme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { CAPTCHA_BRIDGE, parseCaptchaBridgeMessage } from './bridge';
import { captchaUrl } from './captchaUrl';

const CAPTCHA_LOAD_TIMEOUT_MS = 15_000;

interface CaptchaProps {
  siteKey: string;
  testMode: boolean;
  onVerify: (token: string) => void;
  /** At most once for each showing. */
  onError: (error: Error) => void;
}

interface SmartCaptchaProps extends CaptchaProps {
  visible: boolean;
  onClose: () => void;
}

/** It turns with the phone. */
const ORIENTATIONS: ModalProps['supportedOrientations'] = [
  'portrait',
  'portrait-upside-down',
  'landscape',
];

/** Covers the screen until the user has shown that they are no robot. */
export function SmartCaptcha({ visible, onClose, ...captcha }: SmartCaptchaProps) {
  const styles = useThemedStyles(createStyles);
  const { top, bottom, left, right } = useSafeAreaInsets();
  // The modal reaches under the translucent system bars, so the sheet itself has to keep its
  // content clear of them.
  const insets = { paddingTop: top, paddingBottom: bottom, paddingLeft: left, paddingRight: right };
  return (
    <Modal
      visible={visible}
      animationType="slide"
      supportedOrientations={ORIENTATIONS}
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={onClose}
    >
      <View style={[styles.sheet, insets]}>
        <View style={styles.bar}>
          <Text variant="title" style={styles.title}>
            Подтвердите, что вы не робот
          </Text>
          <Pressable role="button" accessibilityLabel="Закрыть" hitSlop={12} onPress={onClose}>
            <Text color="accent">Закрыть</Text>
          </Pressable>
        </View>
        {visible && <Widget key={`${captcha.siteKey} ${captcha.testMode}`} {...captcha} />}
      </View>
    </Modal>
  );
}

function Widget({ siteKey, testMode, onVerify, onError }: CaptchaProps) {
  const theme = useTheme();
  const styles = useThemedStyles(createStyles);
  const [isDrawn, setDrawn] = useState(false);
  // Read only on mount, which is enough because the parent's `key` remounts the widget when the
  // site key or the mode changes. With an empty key no page is loaded and no timer starts.
  const [failure, setFailure] = useState(siteKey ? null : 'no site key');
  const isLoading = !isDrawn && !failure;

  // The first reason stays: a "webview error" after "load timeout" changes no state, so the effect
  // below doesn't report again.
  const fail = (reason: string) => setFailure((first) => first ?? reason);

  // Drawing, failing and unmounting all cancel the timer, so the time the user takes to solve the
  // challenge doesn't count.
  useEffect(() => {
    if (!isLoading) return;
    const timer = setTimeout(() => fail('load timeout'), CAPTCHA_LOAD_TIMEOUT_MS);
    return () => clearTimeout(timer);
  }, [isLoading]);

  // Calls the latest `onError` without making it a dependency; a caller that passes a new function
  // on each render would otherwise get the same failure again.
  const report = useEffectEvent(onError);
  useEffect(() => {
    if (failure) report(new Error(`SmartCaptcha: ${failure}`));
  }, [failure]);

  const receive = (text: string) => {
    const message = parseCaptchaBridgeMessage(text);
    // Null and "challengeDidDisappear" match no case and change nothing.
    switch (message?.method) {
      case 'captchaDidLoad':
      case 'challengeDidAppear':
        return setDrawn(true);
      case 'captchaDidFinish':
        // The parser turns a missing token into '', which must not pass for a verification.
        if (!message.data) return;
        // A token may come before the page's poll has seen the frame; without this the timer would
        // still report a failure.
        setDrawn(true);
        onVerify(message.data);
    }
  };

  return (
    <View style={styles.widget}>
      {siteKey !== '' && (
        <WebPage
          url={captchaUrl(siteKey, testMode)}
          script={CAPTCHA_BRIDGE}
          onMessage={receive}
          onError={(kind) => fail(kind === 'http' ? 'webview http error' : 'webview error')}
        />
      )}
      {isLoading && (
        <View style={styles.spinner}>
          <ActivityIndicator size="large" color={theme.color.accent} />
        </View>
      )}
    </View>
  );
}

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    sheet: { flex: 1, backgroundColor: color.bg },
    bar: {
      minHeight: 52,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.lg,
      paddingHorizontal: space.lg,
      paddingVertical: space.xs,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: color.border,
    },
    title: { flex: 1 },
    widget: { flex: 1 },
    spinner: {
      position: 'absolute',
      inset: 0,
      alignItems: 'center',
      justifyContent: 'center',
      pointerEvents: 'none',
    },
  });
