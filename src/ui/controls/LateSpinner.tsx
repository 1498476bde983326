import { ActivityIndicator, View } from 'react-native';

import { useTheme } from '../theme';
import { useHasPassed } from '../useHasPassed';

const PATIENCE_MS = 200;

/** For what mostly comes at once, where a spinner would only flash. Its room is there from the start. */
export function LateSpinner() {
  const { color } = useTheme();
  const isLate = useHasPassed(PATIENCE_MS);
  return (
    <View style={{ minHeight: 20 }}>{isLate && <ActivityIndicator color={color.accent} />}</View>
  );
}
