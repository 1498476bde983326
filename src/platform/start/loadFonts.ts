import { loadAsync } from 'expo-font';

/** Files of fonts by the names under which texts use them. */
export type Fonts = Record<string, number>;

export const loadFonts = (fonts: Fonts) => loadAsync(fonts);
