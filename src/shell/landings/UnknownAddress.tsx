import { LandingNotice } from './LandingNotice';
import { NOTICES } from './ShortCodeLanding';
import { useLeaveLanding } from './useLeaveLanding';

/** For links that the phone hands over although no screen belongs to them. */
export function UnknownAddress() {
  const { toChats } = useLeaveLanding();
  return <LandingNotice {...NOTICES.invalid} action={{ label: 'К чатам', onPress: toChats }} />;
}
