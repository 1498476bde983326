import type { View } from 'react-native';

/** Makes a view invisible in its place until the returned function is called. */
export const hideView = (view: View) => {
  view.setNativeProps({ opacity: 0 });
  return () => view.setNativeProps({ opacity: 1 });
};
