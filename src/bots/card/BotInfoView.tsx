import { useIsFocused } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { keepTrying } from '@/lib/keepTrying';
import { asId } from '@/lib/readers';
import { sendMessage } from '@/messages/outbox/sendMessage';
import { MessageText } from '@/messages/text/MessageText';
import { useOpenEditor } from '@/navigation/openFunctions';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { useReturnToChat } from '@/navigation/useReturnToChat';
import { userLink } from '@/people/sharing/links';
import { useAppDispatch, useAppSelector } from '@/store/hooks';
import { Card, CardLine, NavRow } from '@/ui/cards';
import { ActionTiles, ProfileDescription } from '@/ui/controls';
import { Identity } from '@/ui/controls/Identity';
import { EmptyNote } from '@/ui/layout/EmptyNote';
import { useContentCap } from '@/ui/layout/Screen';
import { useBottomSlotPad } from '@/ui/layout/slotPads';
import { theme } from '@/ui/theme';
import { useCopyToast } from '@/ui/useCopyToast';

import { hasIdentity } from './hasIdentity';
import type { BotSummary } from '../botEditorRoute';
import { buildBotCommandMenu } from '../commands/rules';
import { botDialogTitle, botSubtitle } from '../labels';
import { fetchBotInfo } from '../requests';
import { useIsLive, useOwnBots } from '../useOwnBots';

interface BotInfoViewProps {
  botId: number;
  embedded?: boolean;
  onBack?: () => void;
}

/** Who a bot is and what it can do. */
export function BotInfoView(props: BotInfoViewProps) {
  const { botId, embedded, onBack } = props;
  return (
    <PaneOrScreen title="О боте" embedded={embedded} onBack={onBack}>
      {asId(botId) ? <BotCard key={botId} {...props} /> : <NoBot />}
    </PaneOrScreen>
  );
}

const NoBot = () => <EmptyNote isAlone icon="cpu" text="Бот не найден" />;

function BotCard({ botId, embedded }: BotInfoViewProps) {
  const column = useContentCap();
  const paddingBottom = useBottomSlotPad(theme.space.xl);
  const copy = useCopyToast();
  const openEditor = useOpenEditor();
  const returnToChat = useReturnToChat(embedded);
  const openChat = () => returnToChat({ chatId: botId, chatType: 'bot' });
  const sendCommand = useSendOnce(botId, openChat);
  const bot = useAppSelector(({ chats }) => chats.bots[botId]);
  const { isMissing, own } = useLookup(botId);
  if (isMissing && !hasIdentity(bot)) return <NoBot />;

  const { handle, description } = bot ?? {};
  const menu = buildBotCommandMenu(bot?.commands);
  const copyHandle = () => void copy(`@${handle}`, 'Имя скопировано');
  const copyLink = () => void copy(userLink(handle!), 'Ссылка скопирована');
  return (
    <ScrollView contentContainerStyle={[column, styles.column, { paddingBottom }]}>
      <Identity
        name={botDialogTitle(handle, bot?.name)}
        photo={bot?.avatar}
        fallbackIcon="cpu"
        isVerified={bot?.verified === true}
        detail={botSubtitle(bot?.about)}
      />
      <ActionTiles
        items={[
          {
            icon: 'message-circle',
            label: 'написать',
            accessibilityLabel: 'Открыть чат с ботом',
            onPress: openChat,
          },
          {
            icon: 'at-sign',
            label: 'имя',
            accessibilityLabel: 'Скопировать имя бота',
            disabled: !handle,
            onPress: copyHandle,
          },
          {
            icon: 'link',
            label: 'ссылка',
            accessibilityLabel: 'Скопировать ссылку на бота',
            disabled: !handle,
            onPress: copyLink,
          },
        ]}
      />
      {!!handle && (
        <Section title="ИМЯ ПОЛЬЗОВАТЕЛЯ">
          <CardLine
            text={`@${handle}`}
            accessibilityLabel="Скопировать имя бота"
            onPress={copyHandle}
          />
          <CardLine
            detail={userLink(handle)}
            accessibilityLabel="Скопировать ссылку на бота"
            onPress={copyLink}
            divided
          />
        </Section>
      )}
      {!!description?.trim() && (
        <Section title="ЧТО УМЕЕТ">
          <View style={styles.description}>
            <ProfileDescription text={description} RichText={MessageText} />
          </View>
        </Section>
      )}
      {menu.length > 0 && (
        <Section title="КОМАНДЫ">
          {menu.map(({ text, description }, index) => (
            <CardLine
              key={text}
              text={text}
              detail={description}
              accessibilityLabel={`Отправить ${text}`}
              onPress={() => sendCommand(text)}
              divided={index > 0}
              leads
            />
          ))}
        </Section>
      )}
      {own && (
        <Section title="УПРАВЛЕНИЕ">
          <NavRow
            icon="settings"
            label="Настройки бота"
            onPress={() => openEditor({ screen: 'botEditor', bot: own })}
          />
        </Section>
      )}
    </ScrollView>
  );
}

/** Learnt anew whenever the card comes back into sight: its editor may have changed the bot. */
const useLookup = (botId: number) => {
  const dispatch = useAppDispatch();
  const isLive = useIsLive();
  const [isMissing, setMissing] = useState(false);
  const [own, setOwn] = useState<BotSummary>();
  useEffect(() => {
    if (!isLive) return;
    return keepTrying(async () => {
      const outcome = await dispatch(fetchBotInfo(botId));
      if (outcome !== 'failed') setMissing(outcome === 'notFound');
      return outcome !== 'failed';
    });
  }, [dispatch, isLive, botId]);
  useOwnBots((bots) => {
    if (bots) setOwn(bots.find(({ id }) => id === botId));
  });
  return { isMissing, own };
};

/** Sends a command and shows it in the chat; further taps while the card leaves do nothing. */
const useSendOnce = (botId: number, openChat: () => void) => {
  const dispatch = useAppDispatch();
  const isFocused = useIsFocused();
  const isLeaving = useRef(false);
  useEffect(() => {
    if (isFocused) isLeaving.current = false;
  }, [isFocused]);
  return (command: string) => {
    if (isLeaving.current) return;
    isLeaving.current = true;
    // What is staged in the chat's composer waits for the user's own message.
    void dispatch(sendMessage(botId, 'bot', command, { noDraft: true }));
    openChat();
  };
};

const { space } = theme;

const styles = StyleSheet.create({
  column: { gap: space.xl, paddingTop: space.xl },
  section: { paddingHorizontal: space.lg },
  description: { padding: space.lg },
});

/** In line with the tiles. */
function Section({ title, children }: { title: string; children: React.ReactNode }) {
  return (
    <View style={styles.section}>
      <Card title={title}>{children}</Card>
    </View>
  );
}
