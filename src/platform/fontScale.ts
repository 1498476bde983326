import { useWindowDimensions } from 'react-native';

/** How much larger than usual the user has set text for all apps. */
export const useFontScale = () => useWindowDimensions().fontScale;
