import { Linking } from 'react-native';

/** The app's own page in the system's settings, where permissions are given back. */
export const openAppSettings = () => Linking.openSettings();
