/*
 * Fills the bottom of a chat: a forward bar, a command bar in chats with a bot, and below them a
 * start button, the composer or a notice that nothing can be written. While hidden, the band stays
 * mounted and keeps its height, so the text in the composer survives, but it can be neither seen
 * nor touched. Its height is then told to the parent, which can let the list reach down over that
 * space. The start button and the command bar send through one shared hook, past the composer.
 */
import { useEffect, useLayoutEffect, useRef } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';

import { BotCommandBar } from '@/bots/commands/BotCommandBar';
import { BotStartButton } from '@/bots/commands/BotStartButton';
import { botStartCommand, buildBotCommandMenu, shouldShowBotStart } from '@/bots/commands/rules';
import { unblockUser } from '@/chats/member/requests';
import { selectCanSend, selectChatMember } from '@/chats/member/selectors';
import { sendMessage } from '@/messages/outbox/sendMessage';
import { selectHasPage, selectLoadedChat } from '@/messages/selectors';
import { whenShown } from '@/platform/whenShown';
import { chatKey, type ChatRef } from '@/store/chatKey';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { useKeyboardSafeSheet } from '@/ui/sheet';
import { CANCEL } from '@/ui/sheet/buttons';

import { BlockedNotice } from './bars/BlockedNotice';
import { ComposerBand } from './ComposerBand';
import { ComposerBlock, type ComposerBlockProps } from './writing/ComposerBlock';
import { ForwardBar } from './writing/ForwardBar';

interface BottomBandProps extends ComposerBlockProps {
  /** It keeps its place, so that no message moves, and what is being written; the list shows there. */
  isHidden: boolean;
  /** Told only while it is hidden: each frame of a growing field would draw the whole conversation again. */
  onHeight: (height: number) => void;
}

/** Under the messages: the composer, a bot's start button, or why nothing can be written. */
export function BottomBand({ isHidden, onHeight, ...props }: BottomBandProps) {
  const { chat, writing } = props;
  const { composer } = writing;
  useEffect(() => {
    if (isHidden) composer.current?.rest();
  }, [isHidden, composer]);
  // A ref, so that measuring redraws nothing. It is kept up to date while the band is visible too,
  // and is therefore ready when the band gets hidden.
  const height = useRef(0);
  // Hiding doesn't change the size, so no layout event can be counted on to report it. The last
  // height is told here instead, before the screen is painted.
  useLayoutEffect(() => {
    if (isHidden) onHeight(height.current);
  }, [isHidden, onHeight]);
  return (
    <View
      importantForAccessibility={isHidden ? 'no-hide-descendants' : 'auto'}
      onLayout={(event) =>
        whenShown((place) => {
          height.current = place.height;
          if (isHidden) onHeight(place.height);
        })(event)
      }
      style={isHidden && styles.hidden}
    >
      <ComposerBand>
        <ForwardBar writing={writing} />
        {chat.chatType === 'bot' && <BotCommands {...chat} />}
        <Slot {...props} />
      </ComposerBand>
    </View>
  );
}

function Slot(props: ComposerBlockProps) {
  const { chatId, chatType } = props.chat;
  const key = chatKey(chatId, chatType);
  const dispatch = useAppDispatch();
  // An empty list means a new chat only once a page has been loaded; without that check the start
  // button could show up in a chat whose messages are still on their way.
  const isNew = useAppSelector((state) => {
    const { ids } = selectLoadedChat(key)(state);
    return selectHasPage(key)(state) && shouldShowBotStart(chatType, ids.length);
  });
  const canSend = useAppSelector(selectCanSend(key));
  const errors = useAppSelector(selectChatMember(key))?.errors;

  // Comes before the question whether the user can send, so an empty chat with a bot offers the
  // start button in either case.
  if (isNew) return <BotStart {...props.chat} />;
  if (canSend) return <ComposerBlock {...props} />;
  const unblock = () => void dispatch(unblockUser(chatId));
  // The chat's id is a user's id only in a chat of type 'user'; elsewhere the notice gets no
  // handler.
  return <BlockedNotice errors={errors} onUnblock={chatType === 'user' ? unblock : undefined} />;
}

const useSendToBot = ({ chatId, chatType }: ChatRef) => {
  const dispatch = useAppDispatch();
  // What is staged in the composer waits for the user's own message.
  return (text: string) => void dispatch(sendMessage(chatId, chatType, text, { noDraft: true }));
};

function BotStart(chat: ChatRef) {
  const bot = useAppSelector(({ chats }) => chats.bots[chat.chatId]);
  const send = useSendToBot(chat);
  return (
    <BotStartButton
      description={bot?.description}
      onStart={() => send(botStartCommand(bot?.startPayload))}
    />
  );
}

function BotCommands(chat: ChatRef) {
  const commands = useAppSelector(({ chats }) => chats.bots[chat.chatId]?.commands);
  const menu = buildBotCommandMenu(commands);
  const send = useSendToBot(chat);
  const showSheet = useKeyboardSafeSheet();
  // Has to stay below the hooks, since React needs the same ones called on each render, also when
  // the commands arrive later.
  if (!menu.length) return null;

  // A chosen command is sent at once; it doesn't pass through the text field.
  const open = () =>
    showSheet('Команды', undefined, [
      ...menu.map(({ text, description }) => ({
        text,
        description: description || undefined,
        onPress: () => send(text),
      })),
      CANCEL,
    ]);
  return <BotCommandBar onPress={open} />;
}

const styles = StyleSheet.create({
  // Only browsers know `visibility`; without it, the Tab key would still find the buttons.
  hidden: { opacity: 0, pointerEvents: 'none', visibility: 'hidden' } as ViewStyle,
});
