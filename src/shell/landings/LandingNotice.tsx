/*
 * Lays out the centred notice that the landing screens share: an icon, an optional title, a
 * caption and up to two buttons. It holds no state and decides nothing; its callers pass the texts
 * and what a press does.
 */
import { StyleSheet, View } from 'react-native';

import { Icon, type IconName } from '@/ui/controls';
import { Button } from '@/ui/controls/Button';
import { Screen } from '@/ui/layout/Screen';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

/**
 * Spread onto `Button` as it is, so these names have to match that component's props.
 */
interface Action {
  label: string;
  icon?: IconName;
  busy?: boolean;
  onPress(): void;
}

interface LandingNoticeProps {
  icon: IconName;
  title?: string;
  caption: string;
  /**
   * Either action may be left out, and its button is then not drawn. The second is drawn with the
   * `text` kind, so the way the user is meant to go belongs in `action`.
   */
  action?: Action;
  secondaryAction?: Action;
}

export function LandingNotice({
  icon,
  title,
  caption,
  action,
  secondaryAction,
}: LandingNoticeProps) {
  return (
    <Screen edges={['top', 'bottom']}>
      <View style={styles.notice}>
        <Icon name={icon} size={40} color="textMuted" />
        {title && (
          <Text variant="h" role="heading" style={styles.text}>
            {title}
          </Text>
        )}
        <Text muted style={styles.text}>
          {caption}
        </Text>
        <View style={styles.actions}>
          {action && <Button {...action} />}
          {secondaryAction && <Button kind="text" {...secondaryAction} />}
        </View>
      </View>
    </Screen>
  );
}

const styles = StyleSheet.create({
  notice: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.space.md,
    paddingHorizontal: theme.space.xl,
  },
  // Over the whole width, where even a very long name breaks.
  text: { alignSelf: 'stretch', textAlign: 'center' },
  actions: { minWidth: 240, marginTop: theme.space.md, gap: theme.space.xs },
});
