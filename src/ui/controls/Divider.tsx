import { StyleSheet, View } from 'react-native';

import { useTheme } from '../theme';

export function Divider({ inset = 0 }: { inset?: number }) {
  const { color } = useTheme();
  return (
    <View
      style={{
        marginStart: Math.max(inset, 0),
        // As a height, some lines would be thicker than others in a browser on a dense screen.
        borderTopWidth: StyleSheet.hairlineWidth,
        borderTopColor: color.border,
      }}
    />
  );
}
