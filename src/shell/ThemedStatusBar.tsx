import { NavigationBar } from 'expo-navigation-bar';
import { StatusBar } from 'expo-status-bar';

import { useThemeMode } from '@/ui/theme';

/** And the bar with the system's buttons, which would keep to the phone's theme. */
export function ThemedStatusBar() {
  const { resolved } = useThemeMode();
  const style = resolved === 'dark' ? 'light' : 'dark';
  return (
    <>
      <StatusBar style={style} />
      <NavigationBar style={style} />
    </>
  );
}
