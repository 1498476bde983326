import { router, useFocusEffect } from 'expo-router';
import { useCallback } from 'react';
import { StyleSheet, View } from 'react-native';

import { closeAll } from '@/navigation/openAboveTabs';
import { useTheme } from '@/ui/theme';

/** Leads out of the signed-in screens, and covers them until they are closed. */
export function LeaveApp({ to }: { to: string }) {
  const { color } = useTheme();
  useFocusEffect(useCallback(() => void closeAll().then(() => router.replace(to)), [to]));
  return <View style={[StyleSheet.absoluteFill, { backgroundColor: color.bg }]} />;
}
