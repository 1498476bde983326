import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Icon, type IconName } from '@/ui/controls';
import { Text } from '@/ui/text';
import { useTheme } from '@/ui/theme';

interface CallButtonProps {
  icon: IconName;
  label: string;
  tone: 'accept' | 'reject' | 'neutral';
  onPress: () => void;
}

const GROUNDS = { accept: 'callAccept', reject: 'danger', neutral: 'onMediaTrack' } as const;

export function CallButton({ icon, label, tone, onPress }: CallButtonProps) {
  const { color } = useTheme();
  return (
    <Pressable role="button" accessibilityLabel={label} onPress={onPress} style={styles.button}>
      {({ pressed }) => (
        <>
          <View
            style={[
              styles.circle,
              { backgroundColor: color[GROUNDS[tone]] },
              pressed && styles.pressed,
            ]}
          >
            <Icon name={icon} size={28} color="onAccent" />
          </View>
          <Text variant="caption" color="onAccent" numberOfLines={1}>
            {label}
          </Text>
        </>
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: { alignItems: 'center', gap: 8 },
  circle: {
    width: 68,
    height: 68,
    borderRadius: 34,
    alignItems: 'center',
    justifyContent: 'center',
  },
  pressed: { opacity: 0.7 },
});
