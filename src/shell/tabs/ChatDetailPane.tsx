import { useIsFocused } from 'expo-router';
import { useEffect, useEffectEvent, type ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';

import { PanePlace } from '@/navigation/editors/unsavedInPane';
import { Layer } from '@/navigation/Layer';
import { shownInPane, useChatSelection } from '@/navigation/paneSelection';
import { selectionKey, wayBack } from '@/navigation/selectionKey';
import type { PaneSelection } from '@/navigation/types';
import { onHardwareBackBeneath } from '@/platform/hardwareBack';
import { Icon } from '@/ui/controls';
import { ChatWallpaper } from '@/ui/layout/ChatWallpaper';
import { JustOpened } from '@/ui/layout/JustOpened';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { EditorPane } from './EditorPane';
import { SettingsPane } from './SettingsPane';
import { lazyScreen } from '../lazyScreen';

const BotInfoView = lazyScreen('BotInfoView');
const ChannelFeedView = lazyScreen('ChannelFeedView');
const ChannelInfoView = lazyScreen('ChannelInfoView');
const ConversationView = lazyScreen('ConversationView');
const GroupProfileView = lazyScreen('GroupProfileView');
const UserProfileView = lazyScreen('UserProfileView');

/** What was picked in the tabs, above what its way back leads to, which waits as it was left. */
export function ChatDetailPane({ isBesideTabs }: { isBesideTabs: boolean }) {
  const { selected } = useChatSelection();
  return (
    <>
      {!selected && isBesideTabs && <NothingSelected />}
      {wayBack(selected).map(({ key, selection }) => {
        const isOnTop = selection === selected;
        return (
          <Layer key={key} isOnTop={isOnTop} style={styles.cover}>
            <JustOpened opening={isOnTop}>
              <PanePlace value={selectionKey(selection)}>
                <Selected selection={selection} isAlone={!isBesideTabs} />
              </PanePlace>
            </JustOpened>
          </Layer>
        );
      })}
    </>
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

interface SelectedProps {
  selection: PaneSelection;
  /** It covers the tabs, to which back leads in the end. */
  isAlone: boolean;
}

function Selected({ selection, isAlone }: SelectedProps): ReactElement {
  const { select } = useChatSelection();
  const { kind, backTo } = selection;
  const leave = () => {
    const shown = shownInPane();
    // A late answer may come when something else has been opened from here.
    if (shown && selectionKey(shown) === selectionKey(selection)) select(backTo ?? null);
  };
  // Editors and settings can be left even when nothing was open before.
  const canLeave = isAlone || backTo || kind === 'editor' || kind === 'settings';
  const onBack = canLeave ? leave : undefined;
  const pane = { embedded: true, onBack };
  useBackKey(onBack);

  switch (selection.kind) {
    case 'channel':
      return <ChannelFeedView channelId={selection.channelId} {...pane} />;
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
  // What is open in the pane or above it goes first, also when only a turn has made the way back.
  useEffect(() => (isHeard ? onHardwareBackBeneath(() => press()) : undefined), [isHeard]);
};

const styles = StyleSheet.create({
  cover: StyleSheet.absoluteFill,
  empty: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.space.sm,
  },
});
