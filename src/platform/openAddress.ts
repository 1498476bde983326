import { Linking } from 'react-native';

/** In the app that the phone has for it. Fails when there is none. */
export const openAddress = async (address: string) => {
  await Linking.openURL(address);
};
