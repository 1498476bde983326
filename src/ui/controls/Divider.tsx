import { StyleSheet, View } from 'react-native';

import { useTheme } from '../theme';

export function Divider({ inset = 0 }: { inset?: number }) {
  const { color } = useTheme();
  return (
    <View
      style={{
        height: StyleSheet.hairlineWidth,
        marginStart: Math.max(inset, 0),
        backgroundColor: color.border,
      }}
    />
  );
}
