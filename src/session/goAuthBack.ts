import { router } from 'expo-router';

/** One screen back; a screen that was opened by its address leads to where sign-in begins. */
export const goAuthBack = () => {
  if (router.canGoBack()) router.back();
  else router.replace('/(auth)/phone');
};
