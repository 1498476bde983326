import { requireNativeView } from 'expo';
import type { ViewProps } from 'react-native';

/** The photo at an address with all the pixels that the phone can draw. Nothing until it has come. */
export const SharpPhoto = requireNativeView<ViewProps & { uri: string }>('SharpPhoto');
