/*
 * Draws the round button that sends a message or, during an edit, saves it. Its state comes from
 * sendState, and because only a boolean is selected from the text, a key draws it again just when
 * that answer flips.
 */
import Animated, { ZoomIn } from 'react-native-reanimated';

import { cancelPress } from '@/platform/cancelPress';
import { AccentButton, Icon } from '@/ui/controls';
import { LONG_PRESS_DELAY_MS } from '@/ui/longPress';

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
  // Only isAllowed is used: whether the button is there at all is up to whoever renders it.
  const isAllowed = useComposed(editor, ({ text }) => sendState(text, facts).isAllowed);
  const { isEditing } = facts;
  // Out of reach during an edit, where onLongPress is undefined and holding the button opens
  // nothing.
  const openMenu = () => {
    cancelPress();
    onOpenMenu();
  };
  return (
    <Animated.View entering={ZoomIn.duration(150)}>
      <AccentButton
        label={isEditing ? 'Сохранить' : 'Отправить'}
        hitSlop={8}
        disabled={!isAllowed}
        delayLongPress={LONG_PRESS_DELAY_MS}
        onPress={onSend}
        onLongPress={isEditing ? undefined : openMenu}
      >
        <Icon
          name={isEditing ? 'check' : 'send'}
          size={isEditing ? 20 : 18}
          color="onAccent"
          style={!isEditing && SEND_GLYPH_NUDGE}
        />
      </AccentButton>
    </Animated.View>
  );
}
