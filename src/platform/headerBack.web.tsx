import { useNavigation } from 'expo-router';
import { HeaderBackButton, type HeaderBackButtonProps } from 'expo-router/react-navigation';

type Props = HeaderBackButtonProps & { canGoBack?: boolean };

/** The browser has no header of its own, and the navigator's names its way back in English. */
export const headerBack = ({ canGoBack, ...props }: Props) => canGoBack && <Back {...props} />;

function Back(props: HeaderBackButtonProps) {
  const navigation = useNavigation();
  // The second of two quick presses can come before the screen has gone, and would take another one away.
  const goBack = () => navigation.isFocused() && navigation.goBack();
  return (
    <HeaderBackButton {...props} href={undefined} accessibilityLabel="Назад" onPress={goBack} />
  );
}
