/*
 * Maps the `screen` value to one account view and hands each view the same `onBack`, so that the
 * way back stays with whoever renders the pane.
 */
import type { ReactElement } from 'react';

import type { SettingsPaneScreen } from '@/navigation/types';

import { lazyScreen } from '../lazyScreen';

/**
 * Made once at module level: a component created during render would be a new type each time, and
 * React would mount the view afresh.
 */
const BotsView = lazyScreen('BotsView');
const CallsView = lazyScreen('CallsView');
const ScheduledMessagesView = lazyScreen('ScheduledMessagesView');
const DeleteAccountView = lazyScreen('DeleteAccountView');
const DevicesView = lazyScreen('DevicesView');
const EditProfileView = lazyScreen('EditProfileView');
const InvitesView = lazyScreen('InvitesView');

interface SettingsPaneProps {
  screen: SettingsPaneScreen;
  onBack: () => void;
}

/** The account view that the right pane of the wide layout shows. */
export function SettingsPane({ screen, onBack }: SettingsPaneProps): ReactElement {
  // There is no default, so under strict checks a new screen name without a case fails to compile.
  switch (screen) {
    case 'invites':
      return <InvitesView embedded onBack={onBack} />;
    case 'bots':
      return <BotsView embedded onBack={onBack} />;
    case 'devices':
      return <DevicesView embedded onBack={onBack} />;
    case 'recentCalls':
      // The calls view takes `bottomSafe` where its siblings take `embedded`.
      return <CallsView bottomSafe onBack={onBack} />;
    case 'editProfile':
      return <EditProfileView embedded onBack={onBack} />;
    case 'scheduled':
      return <ScheduledMessagesView embedded onBack={onBack} />;
    case 'deleteAccount':
      return <DeleteAccountView embedded onBack={onBack} />;
  }
}
