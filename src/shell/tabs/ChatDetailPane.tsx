import { useIsFocused } from 'expo-router';
import { useEffectEvent, useLayoutEffect } from 'react';
import { StyleSheet, View } from 'react-native';

import { PanePlace } from '@/navigation/editors/keptEditors';
import { useChatSelection } from '@/navigation/paneSelection';
import { selectionKey } from '@/navigation/selectionKey';
import type { PaneSelection } from '@/navigation/types';
import { onHardwareBack } from '@/platform/hardwareBack';
import { Icon } from '@/ui/controls';
import { ChatWallpaper } from '@/ui/layout/ChatWallpaper';
import { JustOpened } from '@/ui/layout/JustOpened';
import { Text } from '@/ui/text';
import { theme, useTheme } from '@/ui/theme';

import { EditorPane } from './EditorPane';
import { SettingsPane } from './SettingsPane';
import { lazyScreen } from '../lazyScreen';

const BotInfoView = lazyScreen('BotInfoView');
const ChannelFeedView = lazyScreen('ChannelFeedView');
const ChannelInfoView = lazyScreen('ChannelInfoView');
const ConversationView = lazyScreen('ConversationView');
const GroupProfileView = lazyScreen('GroupProfileView');
const UserProfileView = lazyScreen('UserProfileView');

/** The right pane of the wide layout. */
export function ChatDetailPane() {
  const { color } = useTheme();
  const { selected } = useChatSelection();
  const place = selected && selectionKey(selected);
  return (
    <View style={[styles.pane, { backgroundColor: color.bg }]}>
      {selected ? (
        <JustOpened key={place}>
          <PanePlace value={place}>
            <Selected selection={selected} />
          </PanePlace>
        </JustOpened>
      ) : (
        <NothingSelected />
      )}
    </View>
  );
}

function NothingSelected() {
  return (
    <View style={styles.empty}>
      <View style={StyleSheet.absoluteFill}>
        <ChatWallpaper />
      </View>
      <Icon name="message-circle" size={40} color="textMuted" />
      <Text muted>Выберите чат</Text>
    </View>
  );
}

function Selected({ selection }: { selection: PaneSelection }) {
  const { select } = useChatSelection();
  const { kind, backTo } = selection;
  const leave = () => select(backTo ?? null);
  // Editors and settings can be left even when nothing was open before.
  const onBack = backTo || kind === 'editor' || kind === 'settings' ? leave : undefined;
  const pane = { embedded: true, onBack };
  useBackKey(onBack);

  switch (selection.kind) {
    case 'channel':
      return <ChannelFeedView channelId={selection.channelId} embedded />;
    case 'channelInfo':
      return <ChannelInfoView channelId={selection.channelId} {...pane} />;
    case 'group':
      return <GroupProfileView roomId={selection.roomId} {...pane} />;
    case 'user':
      return <UserProfileView userId={selection.userId} handle={selection.handle} {...pane} />;
    case 'botInfo':
      return <BotInfoView botId={selection.botId} {...pane} />;
    case 'editor':
      return <EditorPane target={selection.editor} onBack={leave} />;
    case 'settings':
      return <SettingsPane screen={selection.screen} onBack={leave} />;
    case 'chat':
      return <ConversationView chatId={selection.chatId} chatType={selection.chatType} {...pane} />;
  }
}

/** The phone's back key does what the pane's back button does, while nothing covers the pane. */
const useBackKey = (onBack?: () => void) => {
  const isHeard = useIsFocused() && onBack !== undefined;
  const press = useEffectEvent(() => onBack?.());
  // Before the effects of what the pane shows, which may want the key for itself.
  useLayoutEffect(() => (isHeard ? onHardwareBack(() => press()) : undefined), [isHeard]);
};

const styles = StyleSheet.create({
  pane: { flex: 1 },
  empty: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.space.sm,
  },
});
