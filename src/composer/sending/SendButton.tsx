import { StyleSheet } from 'react-native';
import Animated, { ZoomIn } from 'react-native-reanimated';

import { cancelPress } from '@/platform/cancelPress';
import { Pressable } from '@/platform/Pressable';
import { Icon } from '@/ui/controls';
import { LONG_PRESS_DELAY_MS } from '@/ui/longPress';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { SEND_GLYPH_NUDGE } from '../metrics';
import { sendState, type SendFacts } from './rules';
import { useComposed, type Editor } from '../text/editor';

export interface SendButtonProps {
  editor: Editor;
  facts: SendFacts;
  onSend: () => void;
  onOpenMenu: () => void;
}

export function SendButton({ editor, facts, onSend, onOpenMenu }: SendButtonProps) {
  const styles = useThemedStyles(createStyles);
  const isAllowed = useComposed(editor, ({ text }) => sendState(text, facts).isAllowed);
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
          style={!isEditing && SEND_GLYPH_NUDGE}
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
  });
