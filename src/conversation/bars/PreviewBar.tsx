import { useState, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { keepFocus } from '@/platform/typing/keepFocus';
import { IconButton, type IconName } from '@/ui/controls';
import { Folding } from '@/ui/layout/Folding';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { Stripe } from './BarFrame';
import { TwoLines } from './TwoLines';

interface PreviewBarProps {
  title: string;
  preview: string;
  onCancel: () => void;
  cancelLabel: string;
  icon?: IconName;
  /** The lock of a voice message is there instead. */
  hidesCancel?: boolean;
}

/** Above the composer: what the next send will do. */
export function PreviewBar({
  title,
  preview,
  onCancel,
  cancelLabel,
  icon = 'x',
  hidesCancel = false,
}: PreviewBarProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.bar} {...keepFocus}>
      <Stripe color="accent" />
      <TwoLines accent title={title} detail={preview} />
      <View style={hidesCancel && styles.hidden}>
        <IconButton
          name={icon}
          size={20}
          color="textMuted"
          accessibilityLabel={cancelLabel}
          onPress={onCancel}
        />
      </View>
    </View>
  );
}

/** For a bar above the composer, or nothing: the messages glide when it comes and goes. */
export function BarSlot({ children }: { children: ReactNode }) {
  const [bar, setBar] = useState(children);
  // The last one stays to be seen while it folds away.
  if (children && children !== bar) setBar(children);
  return <Folding open={!!children}>{bar}</Folding>;
}

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    bar: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.sm,
      paddingLeft: space.lg,
      paddingRight: space.sm,
      paddingVertical: 6,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: color.border,
    },
    hidden: { opacity: 0, pointerEvents: 'none' },
  });
