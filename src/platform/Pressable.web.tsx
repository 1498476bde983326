import {
  Pressable as BrowserPressable,
  StyleSheet,
  type PressableProps,
  type ViewStyle,
} from 'react-native';

import { PlainView } from './PlainView';

/**
 * In the browser `hitSlop` has no effect by itself: an unseen view takes the touches around it. And a picture
 * that can be pressed is a button like others there.
 */
export function Pressable({ hitSlop, children, accessibilityRole, ...rest }: PressableProps) {
  const props = {
    ...rest,
    ...(rest.disabled && { style: deaf(rest.style) }),
    accessibilityRole: accessibilityRole === 'imagebutton' ? 'button' : accessibilityRole,
  };
  if (!hitSlop) return <BrowserPressable {...props}>{children}</BrowserPressable>;
  return (
    <BrowserPressable {...props}>
      {(state) => (
        <>
          <PlainView style={aroundOf(hitSlop)} />
          {typeof children === 'function' ? children(state) : children}
        </>
      )}
    </BrowserPressable>
  );
}

/** React Native for the web would leave its taps to what lies behind it. */
const deaf =
  (style: PressableProps['style']): PressableProps['style'] =>
  (state) => [{ pointerEvents: 'auto' }, typeof style === 'function' ? style(state) : style];

const around = new Map<string, ViewStyle>();

/** There are few, and many buttons. */
const aroundOf = (slop: NonNullable<PressableProps['hitSlop']>) => {
  const side = (name: 'top' | 'right' | 'bottom' | 'left') =>
    -(typeof slop === 'number' ? slop : (slop[name] ?? 0));
  const sides = {
    top: side('top'),
    right: side('right'),
    bottom: side('bottom'),
    left: side('left'),
  };
  const key = Object.values(sides).join();
  let known = around.get(key);
  if (!known) {
    known = StyleSheet.create({ around: { position: 'absolute', ...sides } }).around;
    around.set(key, known);
  }
  return known;
};
