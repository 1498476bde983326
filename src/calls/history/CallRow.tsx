/*
 * Draws one entry of the call history: who it was with, how it went, when, and a button that calls
 * back. The name and picture come from the store by the entry's peer, while icon, colour and
 * wording follow from the outcome and from who called. Because the row is memoized, it renders
 * again only for another entry or user id, or when something it reads from the store or theme
 * changes.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { shallowEqual } from 'react-redux';

import { selectChatFace } from '@/chats/chatFace';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Avatar, Icon, IconButton } from '@/ui/controls';
import { formatChatTime } from '@/ui/format/time';
import { Text } from '@/ui/text';
import { theme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { callDirection, callGlyph, callLabel, callTitle } from './labels';
import type { CallHistoryEntry } from './requests';
import { startCall } from '../control/startCall';

interface CallRowProps {
  entry: CallHistoryEntry;
  /**
   * Compared with the entry's callerId to tell an outgoing call from an incoming one.
   */
  myId: number;
}

const PICTURE = 46;

/** One of the recent calls. */
export const CallRow = memo(function CallRow({ entry, myId }: CallRowProps) {
  const styles = useThemedStyles(createStyles);
  const { name, avatar } = usePeer(entry);
  const direction = callDirection(myId, entry.callerId);
  const { icon, missed } = callGlyph(entry.outcome, direction);
  // The title may shrink and the outcome may not, so a narrow row cuts the title first. createdAt
  // is divided by 1000 and rounded down, which gives the formatter whole seconds: 5999 becomes 5.
  return (
    <View style={styles.row}>
      <Avatar uri={avatar} name={name} size={PICTURE} />
      <View style={styles.content}>
        <View style={styles.texts}>
          <Text weight="medium" color={missed ? 'danger' : 'ink'} numberOfLines={1}>
            {name}
          </Text>
          <View style={styles.detail}>
            <Icon name={icon} size={13} color={missed ? 'danger' : 'textMuted'} />
            <Text variant="caption" color="textMuted" numberOfLines={1} style={styles.title}>
              {callTitle(entry.media, direction)}
            </Text>
            <Text variant="caption" color="textMuted" numberOfLines={1} style={styles.label}>
              {`· ${callLabel(entry, direction)}`}
            </Text>
          </View>
        </View>
        <View style={styles.end}>
          <Text variant="caption" color="textMuted">
            {formatChatTime(Math.floor(entry.createdAt / 1000))}
          </Text>
          <CallBack {...entry} />
        </View>
      </View>
    </View>
  );
});

/**
 * Looks up the other side of the call, be it a person or a group.
 */
const usePeer = ({ chatType, peerId }: CallHistoryEntry) => {
  const isGroup = chatType === 'group';
  // Every chat type but a group is looked up as a user. The shallow comparison spares a render
  // when the selector returns a new object with equal fields.
  const { title, avatar } = useAppSelector(
    (state) => selectChatFace(state, { chatId: peerId, chatType: isGroup ? 'group' : 'user' }),
    shallowEqual,
  );
  // An empty title falls back just as an absent one does: a person with peerId 42 is shown as #42,
  // a group by a general name.
  return { name: title || (isGroup ? 'Групповой звонок' : `#${peerId}`), avatar };
};

/**
 * Calls the same peer again with the same media, so a video call is answered with a video call.
 * For any other chat type there is no button, and the check also narrows the type for startCall.
 */
function CallBack({ chatType, peerId, media }: CallHistoryEntry) {
  const dispatch = useAppDispatch();
  if (chatType !== 'user' && chatType !== 'group') return null;
  return (
    <IconButton
      name={media === 'video' ? 'video' : 'phone'}
      size={20}
      color="accent"
      accessibilityLabel="Перезвонить"
      onPress={() => void dispatch(startCall(peerId, media, chatType))}
      style={button}
    />
  );
}

// As far from the row's edge as the time above it.
const button = { marginEnd: -theme.space.sm };

/**
 * The border belongs to the content and not to the row, so the dividing line begins after the
 * avatar. Defined outside the component, the function stays the same from render to render.
 */
const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: space.md, paddingStart: space.lg },
    content: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      minHeight: 70,
      paddingVertical: space.xs,
      paddingEnd: space.lg,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: color.border,
    },
    texts: { flex: 1, gap: 3 },
    detail: { flexDirection: 'row', alignItems: 'center', gap: space.xs, overflow: 'hidden' },
    // How the call ended is never shortened: the icon tells the rest.
    title: { flexShrink: 1 },
    label: { flexShrink: 0 },
    end: { alignItems: 'flex-end' },
  });
