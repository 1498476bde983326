import { HeaderBackButton, type HeaderBackButtonProps } from 'expo-router/react-navigation';

/** The browser has no header of its own, and the navigator's names its way back in English. */
export const headerBack = ({
  canGoBack,
  ...props
}: HeaderBackButtonProps & { canGoBack?: boolean }) =>
  canGoBack && <HeaderBackButton {...props} href={undefined} accessibilityLabel="Назад" />;
