import { Share } from 'react-native';

/** Opens the system's share sheet. Resolves once it has closed, whether or not anything was chosen. */
export const shareText = async (message: string) => {
  await Share.share({ message });
};
