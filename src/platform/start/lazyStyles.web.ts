// In a browser every style becomes a rule of the page's style sheet.
// @ts-expect-error The package has no types.
import StyleSheet from 'react-native-web/dist/exports/StyleSheet';

const { create } = StyleSheet;

/** Most styles of a start are never seen on the first screen, so each is compiled when a view first asks for it. */
StyleSheet.create = (styles: Record<string, object>) => {
  const lazy = {};
  for (const key of Object.keys(styles)) {
    const define = (descriptor: PropertyDescriptor) =>
      Object.defineProperty(lazy, key, { enumerable: true, configurable: true, ...descriptor });
    define({
      get() {
        const style = create({ [key]: styles[key] })[key];
        define({ value: style });
        return style;
      },
    });
  }
  return lazy;
};
