import { Pressable as BrowserPressable, View, type PressableProps } from 'react-native';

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
          <View style={[{ position: 'absolute' }, outsets(hitSlop)]} />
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

function outsets(slop: NonNullable<PressableProps['hitSlop']>) {
  const side = (name: 'top' | 'right' | 'bottom' | 'left') =>
    -(typeof slop === 'number' ? slop : (slop[name] ?? 0));
  return { top: side('top'), right: side('right'), bottom: side('bottom'), left: side('left') };
}
