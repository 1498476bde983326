import { useEffect, useState, type ReactNode } from 'react';
import {
  Text,
  type GestureResponderEvent,
  type GestureResponderHandlers,
  type StyleProp,
  type TextStyle,
} from 'react-native';

import { LONG_PRESS_DELAY_MS } from '@/ui/longPress';

/** A finger that moves further is about to scroll or swipe. */
const MAX_TRAVEL = 10;

const createHold = () => {
  let timer: ReturnType<typeof setTimeout>;
  let start = { pageX: 0, pageY: 0 };
  let isLong = false;
  const end = () => clearTimeout(timer);
  return {
    begin({ nativeEvent }: GestureResponderEvent, onLong: () => void) {
      start = nativeEvent;
      isLong = false;
      timer = setTimeout(() => {
        isLong = true;
        onLong();
      }, LONG_PRESS_DELAY_MS);
    },
    move({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) {
      if (Math.hypot(pageX - start.pageX, pageY - start.pageY) > MAX_TRAVEL) end();
    },
    end,
    /** A long press isn't a tap too, when the finger lifts. */
    wasLong() {
      const was = isLong;
      isLong = false;
      return was;
    },
  };
};

interface PressableRunProps {
  onPress: () => void;
  onLongPress?: () => void;
  'aria-label'?: string;
  style: StyleProp<TextStyle>;
  children: ReactNode;
}

/**
 * A part of a text that answers a finger. It takes the press away from the row around it, and notices
 * a long one by itself: the browser's texts don't, and the phone's wait longer than the rows.
 */
export function PressableRun({ onPress, onLongPress, ...text }: PressableRunProps) {
  const [hold] = useState(createHold);
  useEffect(() => hold.end, [hold]);

  const responder: GestureResponderHandlers = {
    onStartShouldSetResponder: () => true,
    onResponderGrant: (event) => onLongPress && hold.begin(event, onLongPress),
    onResponderMove: hold.move,
    onResponderRelease: hold.end,
    onResponderTerminate: hold.end,
  };
  // A link to screen readers, which find nothing else in a text; and browsers don't break a button's lines.
  return <Text {...text} {...responder} role="link" onPress={() => !hold.wasLong() && onPress()} />;
}
