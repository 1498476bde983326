// What the framework takes to show one line of text: the measure for the start of the app.
import '@expo/metro-runtime';

import { ExpoRoot } from 'expo-router';
import { renderRootComponent } from 'expo-router/build/renderRootComponent';
import { Text } from 'react-native';

const routes = Object.assign(() => ({ default: () => <Text role="button">Привет</Text> }), {
  keys: () => ['./index.tsx'],
  resolve: (path: string) => path,
  id: 'routes',
});

renderRootComponent(() => <ExpoRoot context={routes} />);
