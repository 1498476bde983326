import { StatusBar } from 'expo-status-bar';

import { useThemeMode } from '@/ui/theme';

export function ThemedStatusBar() {
  const { resolved } = useThemeMode();
  return <StatusBar style={resolved === 'dark' ? 'light' : 'dark'} />;
}
