/*
 * Draws the feed's header: avatar, title and subscriber count. useChannelFace puts these together
 * from the loaded channel and, until that is there, from what the chat list holds. Both the
 * heading and the menu button open the channel's info.
 */
import { shallowEqual } from 'react-redux';

import { selectChatFace } from '@/chats/chatFace';
import { HeaderFrame } from '@/conversation/header/HeaderFrame';
import { HeadingTexts } from '@/conversation/header/HeadingTexts';
import { useOpenChannelInfo } from '@/navigation/openFunctions';
import { useLeave } from '@/navigation/useLeave';
import { useAppSelector } from '@/store/hooks';
import { Avatar } from '@/ui/controls';
import { subscribersLabel } from '@/ui/format/plural';

import type { ChannelPlace } from '../useChannel';

export const INFO_LABEL = 'Информация о канале';

/** The chat list knows it before the channel itself has been loaded. */
export const useChannelFace = (channelId: number, { channel, info }: ChannelPlace) => {
  // Compared field by field, so a new object with the same contents does not redraw the header.
  const listed = useAppSelector(
    (state) => selectChatFace(state, { chatId: channelId, chatType: 'channel' }),
    shallowEqual,
  );
  // The title falls back on an empty string too, the avatar only on null or undefined. A count of
  // 0 still gets its label; subscribers is null only while the count is unknown.
  return {
    title: channel?.title || listed.title || 'Канал',
    avatar: channel?.avatar ?? listed.avatar,
    subscribers:
      info?.subscriberCount === undefined ? null : subscribersLabel(info.subscriberCount),
  };
};

interface FeedHeaderProps {
  channelId: number;
  place: ChannelPlace;
  embedded: boolean;
  onBack?: () => void;
  onHeight: (height: number) => void;
}

export function FeedHeader({ channelId, place, embedded, onBack, onHeight }: FeedHeaderProps) {
  const { title, avatar, subscribers } = useChannelFace(channelId, place);
  const openInfo = useOpenChannelInfo();
  // Used where the feed is a screen of its own. An embedded feed leaves going back to its
  // surroundings, which may pass no onBack at all.
  const leave = useLeave();
  const showInfo = () => openInfo(channelId);
  return (
    <HeaderFrame
      embedded={embedded}
      onBack={embedded ? onBack : leave}
      onOpenInfo={showInfo}
      infoLabel={INFO_LABEL}
      buttons={[{ name: 'more-vertical', label: INFO_LABEL, onPress: showInfo }]}
      onHeight={onHeight}
    >
      <Avatar uri={avatar} name={title} size={36} />
      <HeadingTexts title={title} subtitle={subscribers} />
    </HeaderFrame>
  );
}
