import { StyleSheet } from 'react-native';
import Animated, { ZoomIn } from 'react-native-reanimated';

import { cancelPress } from '@/platform/cancelPress';
import { Pressable } from '@/platform/Pressable';
import { Icon } from '@/ui/controls';
import { LONG_PRESS_DELAY_MS } from '@/ui/longPress';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { sendState, type SendFacts } from './rules';
import { useComposed, type Editor } from '../text/editor';

interface SendButtonProps {
  editor: Editor;
  facts: SendFacts;
  onSend: () => void;
  onOpenMenu: () => void;
}

export function SendButton({ editor, facts, onSend, onOpenMenu }: SendButtonProps) {
  const styles = useThemedStyles(createStyles);
  const isShown = useComposed(editor, ({ text }) => sendState(text, facts).isShown);
  const isAllowed = useComposed(editor, ({ text }) => sendState(text, facts).isAllowed);
  if (!isShown) return null;

  const { isEditing } = facts;
  const openMenu = () => {
    cancelPress();
    onOpenMenu();
  };
  return (
    <Animated.View entering={ZoomIn.duration(150)}>
      <Pressable
        role="button"
        accessibilityLabel={isEditing ? 'Сохранить' : 'Отправить'}
        hitSlop={8}
        disabled={!isAllowed}
        delayLongPress={LONG_PRESS_DELAY_MS}
        onPress={onSend}
        onLongPress={isEditing ? undefined : openMenu}
        style={({ pressed }) => [
          styles.button,
          pressed && styles.pressed,
          !isAllowed && styles.disabled,
        ]}
      >
        <Icon
          name={isEditing ? 'check' : 'send'}
          size={isEditing ? 20 : 18}
          color="onAccent"
          // The arrow's weight lies to the lower left of its box.
          style={!isEditing && styles.arrow}
        />
      </Pressable>
    </Animated.View>
  );
}

const createStyles = ({ color }: ThemeTokens) =>
  StyleSheet.create({
    button: {
      width: 40,
      height: 40,
      borderRadius: 20,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: color.accent,
    },
    pressed: { opacity: 0.8 },
    disabled: { opacity: 0.5 },
    arrow: { transform: [{ translateX: -1 }, { translateY: 1 }] },
  });
