/*
 * Shows a channel's information by its id, and sets the screen's title from within the screen
 * itself.
 */
import { Stack } from 'expo-router';

import { idScreen } from '@/shell/idScreen';
import { lazyScreen } from '@/shell/lazyScreen';

const ChannelInfoView = lazyScreen('ChannelInfoView');

export default idScreen((id) => (
  <>
    <Stack.Screen options={{ title: 'Информация' }} />
    <ChannelInfoView channelId={id} />
  </>
));
