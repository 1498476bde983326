import { Stack } from 'expo-router';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { headerBack } from '@/platform/headerBack';
import { SettingsPaneHeader } from '@/ui/controls';
import { Screen, type ScreenProps } from '@/ui/layout/Screen';
import { theme } from '@/ui/theme';

interface PaneOrScreenProps extends Pick<ScreenProps, 'edges' | 'background'> {
  title: string;
  /** In the right pane, which has no header of its own. */
  embedded?: boolean;
  onBack?: () => void;
  /** Takes the place of the way back. */
  left?: ReactNode;
  right?: ReactNode;
  /** Nothing leads back but what the view itself offers. */
  isHeld?: boolean;
  children: ReactNode;
}

/** The frame of a view that opens in the right pane where there is one, and as a screen everywhere else. */
export function PaneOrScreen(props: PaneOrScreenProps) {
  const { title, embedded, onBack, left, right, isHeld, children, ...screen } = props;
  const hasBack = !isHeld && !left;
  return (
    <View style={styles.fill}>
      {embedded ? (
        <SettingsPaneHeader
          title={title}
          onBack={hasBack ? onBack : undefined}
          left={left}
          right={right}
        />
      ) : (
        <Stack.Screen
          options={{
            title,
            headerBackVisible: hasBack,
            gestureEnabled: !isHeld,
            // Without one the navigator draws its own way back.
            headerLeft: hasBack ? headerBack : () => left,
            headerRight: right ? () => right : undefined,
            ...(left ? browserLeft : undefined),
          }}
        />
      )}
      <Screen maxWidth={null} {...screen}>
        {children}
      </Screen>
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });

/** The phone's own headers keep their buttons off the edge by themselves. */
const browserLeft = { headerLeftContainerStyle: { paddingStart: theme.space.md } };
