/*
 * Shows a channel's name, picture, description and bots, with tiles to read it, switch its sound
 * and open further actions, and a bar to subscribe. The view gets its data from hooks, which are
 * all called before the early return for a missing channel, as React needs the same hooks in the
 * same order on every render. What useChannel tells goes to the menu too, so the bar and the menu
 * judge the user's role by the same facts. The way back is worked out once and serves the header,
 * the first tile and the menu.
 */
import { useEffect } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { ChatBots } from '@/bots/inChats/ChatBots';
import { useChatBots } from '@/bots/inChats/useChatBots';
import { useCloseOnChatDeleted } from '@/chats/deletion/useCloseOnChatDeleted';
import { loadChatMuted, setChatMuted } from '@/chats/member/requests';
import { MessageText } from '@/messages/text/MessageText';
import { useOpenChannelFeed } from '@/navigation/openFunctions';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { idRoute } from '@/navigation/routes';
import { useLeave } from '@/navigation/useLeave';
import { chatKey } from '@/store/chatKey';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Card } from '@/ui/cards';
import { ActionTiles, ProfileDescription, type ActionTileItem } from '@/ui/controls';
import { Identity } from '@/ui/controls/Identity';
import { subscribersLabel } from '@/ui/format/plural';
import { useContentCap } from '@/ui/layout/Screen';
import { useAboveSlotPad } from '@/ui/layout/slotPads';
import { theme } from '@/ui/theme';

import { ChannelSubscribeBar } from '../ChannelSubscribeBar';
import { NoChannel } from '../NoChannel';
import { subscribeChannel } from '../requests';
import { useStaff } from '../staff/useStaff';
import { useChannel } from '../useChannel';
import { useChannelMenu } from './useChannelMenu';

interface ChannelInfoViewProps {
  channelId: number;
  /**
   * Whether the view stands in a pane beside others instead of on a screen of its own.
   */
  embedded?: boolean;
  /**
   * When this is absent in a pane, going back opens the channel's feed there.
   */
  onBack?: () => void;
}

/** What a channel is, and what its readers and staff can do about it. */
export function ChannelInfoView({ channelId, embedded = false, onBack }: ChannelInfoViewProps) {
  const dispatch = useAppDispatch();
  const cap = useContentCap();
  const known = useChannel(channelId);
  const { channel, info, isAdmin, isReader, isSubscribed } = known;
  // Goes both to the bottom padding and to the bar, so that room is left under the column just
  // when subscribing is offered.
  const canSubscribe = isReader && !isSubscribed;
  const paddingBottom = useAboveSlotPad(theme.space.xl, canSubscribe);
  const goBack = useBackToFeed({ channelId, embedded, onBack });
  const sound = useSoundTile(channelId);
  const openMenu = useChannelMenu(channelId, known, goBack);
  // While bots is falsy the whole section is left out; the other things the hook returns are
  // passed on to ChatBots as they are.
  const { bots, ...botActions } = useChatBots('channel', channelId, isAdmin);
  // Known before the owner wants to hand the channel over.
  useStaff(channelId, isAdmin);
  useCloseOnChatDeleted(chatKey(channelId, 'channel'), embedded);

  if (known.isMissing) {
    return (
      <PaneOrScreen title="Информация" embedded={embedded} onBack={goBack}>
        <NoChannel />
      </PaneOrScreen>
    );
  }
  // Until info is there, the detail stays null instead of claiming zero subscribers; only a count
  // missing from known info reads as 0. A description of nothing but spaces gets no card.
  return (
    <PaneOrScreen title="Информация" embedded={embedded} onBack={goBack} edges={NONE}>
      <ScrollView contentContainerStyle={[cap, styles.column, { paddingBottom }]}>
        <Identity
          name={channel?.title || 'Канал'}
          photo={channel?.avatar}
          detail={info ? subscribersLabel(info.subscriberCount ?? 0) : null}
        />
        <ActionTiles
          items={[
            { icon: 'message-square', label: 'Читать', onPress: goBack },
            sound,
            { icon: 'more-horizontal', label: 'Ещё', onPress: openMenu },
          ]}
        />
        {!!channel?.description.trim() && (
          <View style={styles.section}>
            <Card title="ИНФОРМАЦИЯ">
              <View style={styles.description}>
                <ProfileDescription text={channel.description} RichText={MessageText} />
              </View>
            </Card>
          </View>
        )}
        {bots && (
          <View style={styles.section}>
            <ChatBots title="БОТЫ" bots={bots} {...botActions} />
          </View>
        )}
      </ScrollView>
      <ChannelSubscribeBar
        isOffered={canSubscribe}
        onSubscribe={() => void dispatch(subscribeChannel(channelId, true))}
      />
    </PaneOrScreen>
  );
}

/** The bar reaches down to the edge by itself. */
const NONE: [] = [];

/**
 * In a pane without onBack there may be no earlier view to return to, so the feed is opened in its
 * place. In the other cases useLeave decides, with the channel's own route as its fallback.
 */
const useBackToFeed = ({ channelId, embedded, onBack }: ChannelInfoViewProps) => {
  const openFeed = useOpenChannelFeed();
  const fallback = idRoute('/(app)/channel/[id]', channelId);
  const leave = useLeave({ embedded, onBack, fallback });
  // The pane may have opened with this view.
  return embedded && !onBack ? () => openFeed(channelId) : leave;
};

/**
 * The tile for the channel's notifications. Its look tells the present state, while a press brings
 * about the opposite one.
 */
const useSoundTile = (channelId: number): ActionTileItem => {
  const dispatch = useAppDispatch();
  const isConnected = useAppSelector(selectIsConnected);
  // A channel whose setting hasn't been loaded is missing from the record and counts as not muted.
  const isMuted = useAppSelector(
    ({ chatMember }) => !!chatMember.muted[chatKey(channelId, 'channel')],
  );
  // As isConnected is a dependency, the setting is asked for again after each reconnection, which
  // picks up a change made elsewhere meanwhile.
  useEffect(() => {
    if (isConnected) void dispatch(loadChatMuted(channelId, 'channel'));
  }, [dispatch, isConnected, channelId]);
  const onPress = () => void dispatch(setChatMuted(channelId, 'channel', !isMuted));
  // The short labels don't say clearly what a press does, so the accessibility labels name the
  // action: "Звук" stands on the tile while the sound is on, and pressing it turns the
  // notifications off.
  return isMuted
    ? {
        icon: 'bell-off',
        label: 'Включить',
        accessibilityLabel: 'Включить уведомления канала',
        onPress,
      }
    : {
        icon: 'bell',
        label: 'Звук',
        active: true,
        accessibilityLabel: 'Отключить уведомления канала',
        onPress,
      };
};

const { space } = theme;

/**
 * The side padding belongs to the sections and not to the column, so the identity and the tiles
 * can use the full width.
 */
const styles = StyleSheet.create({
  column: { gap: space.xl, paddingTop: space.xl },
  section: { paddingHorizontal: space.lg },
  description: { padding: space.lg },
});
