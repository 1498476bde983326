/*
 * Draws one message with its separators, checkbox, bubble and inline keyboard, and passes what
 * fingers do on to the actions it was given. Gestures are layered: the outer layer takes double
 * taps, presses and long presses, the one inside it the swipe to reply, and the bubble has its own
 * handlers for quotes, reactions and long presses. While messages are being selected only the
 * outer layer stays live: it acts as a checkbox, and the content inside takes no touches.
 */
import { memo } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';

import { hasInlineKeyboard } from '@/bots/inlineKeyboard/keyboard';
import { MessageInlineKeyboard } from '@/bots/inlineKeyboard/MessageInlineKeyboard';
import { DateSeparator } from '@/bubble/DateSeparator';
import { AVATAR_SIZE } from '@/bubble/mediaBubbleLayout';
import { MessageBubble } from '@/bubble/MessageBubble';
import { DoubleTapLike } from '@/bubble/touch/DoubleTapLike';
import { SwipeToReply } from '@/bubble/touch/SwipeToReply';
import type { BubbleViews, GrowthHandlers, RowActions } from '@/bubble/types';
import { UnreadSeparator } from '@/bubble/UnreadSeparator';
import type { Rect } from '@/lib/geometry';
import { quotedPreviewText } from '@/messages/labels';
import { canAddReaction } from '@/messages/reactions/available';
import { ownReactions } from '@/messages/reactions/given';
import { isPersisted } from '@/messages/rights';
import type { Message } from '@/messages/types';
import { measureView } from '@/platform/measureView';
import { dismissKeyboard } from '@/platform/typing/keyboard';
import type { ChatKey } from '@/store/chatKey';
import { Icon } from '@/ui/controls';
import { LONG_PRESS_DELAY_MS } from '@/ui/longPress';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

interface QuotedMessage {
  name: string;
  preview: string;
}

interface MessageRowProps {
  msg: Message;
  chatKey: ChatKey;
  /** The first message of its day. */
  showDate: boolean;
  /** The first unread one. */
  showUnread: boolean;
  /** The newest of consecutive messages of one author. */
  lastOfRun: boolean;
  /** The newest of the list. */
  isLastRow: boolean;
  mine: boolean;
  /** The chat with oneself. */
  selfChat: boolean;
  /** Somebody else's message in a group: it shows who wrote it. */
  incomingGroup: boolean;
  senderName?: string;
  avatarUri?: string | null;
  columnWidth?: number;
  /**
   * These three go together: `selecting` is true for the whole list as soon as one message is
   * selected, `selected` for this one, and `selectable` says whether this one can be.
   */
  selecting: boolean;
  selected: boolean;
  selectable: boolean;
  /** Its menu is open. */
  active: boolean;
  /**
   * The caller makes it false while messages are being selected, so double taps are off then as
   * well.
   */
  canReact: boolean;
  quoted: QuotedMessage | null;
  /**
   * False when the quoted message isn't loaded; the quote is then shown but can't be pressed.
   */
  canJumpToQuoted: boolean;
  actions: RowActions;
  growth: GrowthHandlers;
  views: BubbleViews;
}

/** A message with what stands around it, and everything that fingers do to it. */
export const MessageRow = memo(function MessageRow(props: MessageRowProps) {
  const styles = useThemedStyles(createStyles);
  const { msg, selecting, selectable, selected, canReact, actions, views } = props;
  const ownKeys = ownReactions(msg);
  // A message the reader already loves still takes the double tap, even when no further reaction
  // can be added, but without the burst. With other reactions only, and none that can be added,
  // the gesture is off.
  const isLoved = ownKeys.includes('love');

  // The focus menu needs the bubble's measured rectangle. Without a registered view, or when it
  // measures as empty, the plain long-press action is called instead: 240 by 80 opens the focus
  // menu, 240 by 0 doesn't. The measurement arrives through a callback, so nothing here may count
  // on the menu being open when this function returns.
  const openMenu = (link?: string) => {
    const open = (bubble?: Rect) =>
      bubble ? actions.openFocusMenu(msg, bubble, link) : actions.onLongPressMessage(msg, link);
    const view = views.bubbleNodes.get(msg.id);
    if (!view) return open();
    measureView(view, (bubble) => open(bubble.width > 0 && bubble.height > 0 ? bubble : undefined));
  };
  // For a message that can't be selected, a press while selecting does nothing.
  const toggle = () => selectable && actions.onToggleSelect(msg.id);

  return (
    <View id={`zl-msg-${msg.id}`} style={styles.frame}>
      {props.showDate && <DateSeparator date={msg.date} />}
      {props.showUnread && <UnreadSeparator />}
      <DoubleTapLike
        enabled={canReact && (isLoved || canAddReaction(ownKeys))}
        burst={!isLoved}
        onDoubleTap={() => actions.onLike(msg)}
        onPress={selecting ? toggle : dismissKeyboard}
        onLongPress={selecting ? undefined : () => openMenu()}
        delayLongPress={LONG_PRESS_DELAY_MS}
        style={selected && styles.selected}
        {...(selecting ? checkbox(props) : WHOLE)}
      >
        {selecting && selectable && (
          <View style={styles.check}>
            <Icon
              name={selected ? 'check-circle' : 'circle'}
              size={22}
              color={selected ? 'accent' : 'textMuted'}
            />
          </View>
        )}
        <SwipeToReply
          enabled={!selecting && !msg.system && isPersisted(msg)}
          onReply={() => actions.onStartReply(msg)}
          style={selecting && [styles.inert, !props.mine && styles.besideCheck]}
        >
          <Content {...props} openMenu={openMenu} />
        </SwipeToReply>
      </DoubleTapLike>
    </View>
  );
});

interface ContentProps extends MessageRowProps {
  openMenu: (link?: string) => void;
}

function Content({ openMenu, ...props }: ContentProps) {
  const styles = useThemedStyles(createStyles);
  const { msg, mine, incomingGroup, senderName, avatarUri, selecting, actions } = props;
  // Nothing in the bubble changes while messages are selected, so that it isn't drawn again.
  const hasLiveChips = props.canReact || (selecting && props.selectable);
  // Selecting turns `canReact` false, but for a selectable message the second half of
  // `hasLiveChips` keeps the reaction handlers in place. Touches can't set them off meanwhile, as
  // the wrapper around this content lets none through.
  return (
    <>
      <MessageBubble
        message={msg}
        chatKey={props.chatKey}
        mine={mine}
        selfChat={props.selfChat}
        columnWidth={props.columnWidth}
        senderName={incomingGroup ? senderName : null}
        avatar={
          incomingGroup ? { uri: avatarUri, name: senderName, show: props.lastOfRun } : undefined
        }
        quoted={props.quoted}
        onPressQuoted={
          props.canJumpToQuoted ? () => actions.onJumpToQuoted(msg.replyTo ?? 0) : undefined
        }
        onLongPress={openMenu}
        onReact={hasLiveChips ? (reaction) => actions.onReact(msg, reaction) : undefined}
        onOpenReactions={
          hasLiveChips ? (reaction) => actions.onOpenReactions(msg, reaction) : undefined
        }
        active={props.active}
        isLastRow={props.isLastRow}
        views={props.views}
        growth={props.growth}
      />
      {hasInlineKeyboard(msg.inlineKeyboard) && (
        <View
          aria-hidden={selecting}
          style={[incomingGroup && styles.besideAvatar, selecting && styles.hidden]}
        >
          <MessageInlineKeyboard
            keyboard={msg.inlineKeyboard ?? []}
            messageId={msg.id}
            mine={mine}
          />
        </View>
      )}
    </>
  );
}

/** Screen readers read all that the bubble shows, and then go to what can be pressed in it. */
const WHOLE = { role: 'article', android_disableSound: true } as const;

/**
 * Takes the place of the article role while selecting, so that the row is read as one checkbox
 * named after the message's preview. A message that can't be selected is announced as disabled.
 */
const checkbox = ({ msg, selected, selectable }: MessageRowProps) =>
  ({
    role: 'checkbox',
    accessibilityLabel: quotedPreviewText(msg),
    accessibilityState: { checked: selected, disabled: !selectable },
    'aria-checked': selected,
  }) as const;

/**
 * Both the width of the checkbox's column and the shift of other people's messages, so the two
 * stay in step. The reader's own messages don't move.
 */
const CHECK_COLUMN = 44;

/**
 * `besideAvatar` indents the inline keyboard by the avatar's width and a gap, for the group
 * messages whose bubble is given an avatar.
 */
const createStyles = ({ color, layout, space }: ThemeTokens) =>
  StyleSheet.create({
    frame: { width: '100%', maxWidth: layout.content, alignSelf: 'center' },
    selected: { backgroundColor: color.accentSoft },
    check: {
      position: 'absolute',
      top: 0,
      bottom: 0,
      left: 0,
      width: CHECK_COLUMN,
      alignItems: 'center',
      justifyContent: 'center',
    },
    // Taps on what the message holds select it. In browsers `interactivity` keeps the Tab key away, too.
    inert: { pointerEvents: 'none', interactivity: 'inert' } as ViewStyle,
    // Moved, not narrowed: texts would break anew and the reader would lose the place.
    besideCheck: { left: CHECK_COLUMN },
    // Without giving up its room, for the same reason.
    hidden: { opacity: 0 },
    besideAvatar: { marginStart: AVATAR_SIZE + space.xs },
  });
