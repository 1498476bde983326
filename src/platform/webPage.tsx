import { StyleSheet, View } from 'react-native';
import { WebView } from 'react-native-webview';

import type { WebPageProps } from './webPage.types';

/** A local server has no certificate. */
const originsFor = (url: string) => [/^http:\/\/[^/]+/.exec(url)?.[0] ?? 'https://*'];

/** An outside page that fills its parent. */
export function WebPage({ url, script, onMessage, onError }: WebPageProps) {
  return (
    <WebView
      source={{ uri: url }}
      originWhitelist={originsFor(url)}
      javaScriptEnabled
      injectedJavaScript={script}
      onMessage={({ nativeEvent }) => onMessage(nativeEvent.data)}
      onError={() => onError('load')}
      onRenderProcessGone={() => onError('load')}
      onHttpError={() => onError('http')}
      // The package's own text is English.
      renderError={() => <View />}
      style={styles.page}
    />
  );
}

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: 'transparent' } });
