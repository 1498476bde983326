import type { View } from 'react-native';

export const hideView = (view: View) => {
  const { style } = view as unknown as HTMLElement;
  const before = style.opacity;
  style.opacity = '0';
  return () => {
    style.opacity = before;
  };
};
