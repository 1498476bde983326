/*
 * Shows a token with buttons to copy it and to finish, and guards the ways out meanwhile.
 * Finishing takes two steps: the press sets isDone, which lowers the guard, and an effect then
 * calls onDone. Which guard stands depends on isHeld and embedded: a held full screen blocks
 * leaving without a word, otherwise a sheet asks until the token has been copied or the user is
 * done.
 */
import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { copyText } from '@/lib/copyText';
import { DirtyBackGuard } from '@/navigation/editors/DirtyBackGuard';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { onHardwareBack } from '@/platform/hardwareBack';
import { Pressable } from '@/platform/Pressable';
import { Icon } from '@/ui/controls';
import { Button } from '@/ui/controls/Button';
import { useContentCap } from '@/ui/layout/Screen';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { TokenGuard } from './TokenGuard';

interface BotTokenRevealProps {
  /** The bot's name. */
  title: string;
  /** What has happened. */
  news: string;
  token: string;
  embedded?: boolean;
  onBack?: () => void;
  /** Only "Готово" leads out. */
  isHeld?: boolean;
  onDone: () => void;
}

/** Shows a new token, once: whoever passes it on to anything but the clipboard gives the bot away. */
export function BotTokenReveal(props: BotTokenRevealProps) {
  const { title, news, token, embedded = false, onBack, isHeld = false, onDone } = props;
  const styles = useThemedStyles(createStyles);
  const column = useContentCap();
  // Turns true only when copyText reports success, and never back, so a failed copy leaves the
  // question in place. A held full screen stays shut even after copying.
  const [isCopied, setCopied] = useState(false);
  const [isDone, setDone] = useState(false);
  // The hook gets false for a full screen, where DirtyBackGuard does the holding.
  useDeafBackKey(embedded && isHeld);
  // An effect event calls the newest onDone without being a dependency, so a parent that passes a
  // new function on each render doesn't set the effect off again.
  const leave = useEffectEvent(onDone);
  // Not before the guard has let go.
  useEffect(() => {
    // Calling onDone right from the press would try to leave while the guard is still dirty, and
    // the guard could stop it.
    if (isDone) leave();
  }, [isDone]);

  const copy = async () => {
    if (await copyText(token)) setCopied(true);
  };
  // Beside a pane the lists still lead elsewhere.
  const isShut = isHeld && !embedded;
  return (
    <PaneOrScreen title={title} embedded={embedded} onBack={onBack} isHeld={isHeld}>
      {isShut ? (
        <DirtyBackGuard dirty={!isDone} onBlocked={() => {}} />
      ) : (
        <TokenGuard isNeeded={!isDone && !isCopied} />
      )}
      <ScrollView contentContainerStyle={[column, styles.column]}>
        <Text role="heading" variant="h" weight="semibold" color="online" style={styles.centred}>
          {news}
        </Text>
        <View style={styles.warning}>
          <Icon name="alert-triangle" size={20} color="danger" />
          <Text variant="preview" style={styles.fill}>
            Токен показывается один раз. Скопируйте и сохраните его — восстановить нельзя, только
            перевыпустить.
          </Text>
        </View>
        <View style={styles.group}>
          <Text variant="caption" weight="semibold" muted style={styles.label}>
            Токен бота
          </Text>
          <Pressable
            role="button"
            accessibilityLabel="Скопировать токен бота"
            onPress={copy}
            style={({ pressed }) => [styles.box, pressed && styles.pressed]}
          >
            <Text selectable style={styles.token}>
              {token}
            </Text>
          </Pressable>
        </View>
        <View style={styles.group}>
          <Button
            label={isCopied ? 'Скопировано' : 'Скопировать токен'}
            icon={isCopied ? 'check' : 'copy'}
            onPress={copy}
          />
          <Button label="Готово" kind="text" onPress={() => setDone(true)} />
        </View>
      </ScrollView>
    </PaneOrScreen>
  );
}

/** In the pane, which the user may still fill with something else. */
const useDeafBackKey = (isInPane: boolean) => {
  // useIsFocused stands first so that the hook runs on every render; behind isInPane it would
  // sometimes be skipped. The empty handler is registered only while the screen has focus, and
  // what onHardwareBack returns serves as the effect's cleanup.
  const isHeard = useIsFocused() && isInPane;
  useEffect(() => (isHeard ? onHardwareBack(() => {}) : undefined), [isHeard]);
};

const createStyles = ({ color, radius, space }: ThemeTokens) =>
  StyleSheet.create({
    column: { gap: space.xl, paddingVertical: space.xl, paddingHorizontal: space.lg },
    centred: { textAlign: 'center' },
    fill: { flex: 1 },
    warning: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      padding: space.lg,
      borderRadius: radius.pill,
      borderWidth: 1,
      borderColor: color.danger,
      backgroundColor: color.surface,
    },
    group: { gap: space.sm },
    label: { marginHorizontal: space.lg },
    box: { padding: space.lg, borderRadius: radius.pill, backgroundColor: color.surface },
    pressed: { opacity: 0.7 },
    token: { fontFamily: 'monospace' },
  });
