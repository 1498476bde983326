/*
 * Draws the form that starts an import from a Telegram channel and, below it, a card that tells
 * how that import stands. The outer view gives the pane or screen around it; the inner one takes
 * the link, the error, the status and both actions from useTelegramImport and keeps no state of
 * its own. The card appears once a status is known, so a channel without an import shows the form
 * alone.
 */
import { StyleSheet, View } from 'react-native';

import { useCloseOnChatDeleted } from '@/chats/deletion/useCloseOnChatDeleted';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { chatKey } from '@/store/chatKey';
import { Card, Form, FormLine } from '@/ui/cards';
import { Button } from '@/ui/controls/Button';
import { Divider } from '@/ui/controls/Divider';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import type { ChannelImportStatus } from './telegramImport';
import { useTelegramImport } from './useTelegramImport';

interface ChannelImportViewProps {
  channelId: number;
  embedded?: boolean;
  onBack?: () => void;
}

/** Brings the posts of a public channel elsewhere into one of the user's own. */
export function ChannelImportView({ channelId, embedded = false, onBack }: ChannelImportViewProps) {
  useCloseOnChatDeleted(chatKey(channelId, 'channel'), embedded);
  // The key makes React mount the form anew for another channel, so a half-typed link, an error or
  // a status of the former one doesn't carry over.
  return (
    <PaneOrScreen title="Импорт из Telegram" embedded={embedded} onBack={onBack}>
      <Import key={channelId} channelId={channelId} />
    </PaneOrScreen>
  );
}

function Import({ channelId }: { channelId: number }) {
  const { link, changeLink, error, status, isBusy, start, stop } = useTelegramImport(channelId);
  // A stopped import still has a status, so having one doesn't mean that it runs.
  const isRunning = !!status && !status.stopped;
  // Spaces alone are no link. The keyboard's "go" key checks this by itself, since a disabled
  // button doesn't hold it back.
  const canStart = link.trim() !== '' && !isBusy;
  // The button shows itself busy only while there is no status: later on, isBusy may just as well
  // come from stopping.
  return (
    <Form>
      <Text muted style={styles.hint}>
        Вставьте ссылку на публичный Telegram-канал — его посты (текст и фото) появятся здесь.
        Историю переносим до 1000 постов, затем следим за новыми.
      </Text>
      <Card note={error ?? undefined} noteColor="danger">
        <FormLine
          value={link}
          onChangeText={changeLink}
          placeholder="vash_kanal"
          accessibilityLabel="Ссылка на публичный канал"
          autoCapitalize="none"
          autoCorrect={false}
          keyboardType="url"
          returnKeyType="go"
          onSubmitEditing={() => canStart && start()}
        />
      </Card>
      <Button
        label={isRunning ? 'Импортировать другой канал' : 'Начать импорт'}
        onPress={start}
        disabled={!canStart}
        busy={isBusy && !status}
      />
      {status && <Status status={status} onStop={stop} isBusy={isBusy} />}
    </Form>
  );
}

/**
 * A phase that isn't listed here gives undefined, and its line in the card stays empty.
 */
const PHASES = new Map([
  ['backfill', 'Переносим историю'],
  ['follow', 'Слежу за новыми постами'],
]);

interface StatusProps {
  status: ChannelImportStatus;
  onStop: () => void;
  isBusy: boolean;
}

/**
 * After a stop the handle and the count stay, and only the button goes. It is also disabled during
 * a start, as both actions share isBusy.
 */
function Status({ status, onStop, isBusy }: StatusProps) {
  const { tgChannel, phase, stopped, imported } = status;
  return (
    <Card>
      <View style={styles.status}>
        <Text weight="semibold" numberOfLines={1}>
          @{tgChannel}
        </Text>
        <Text>{stopped ? 'Импорт остановлен' : PHASES.get(phase)}</Text>
        <Text muted>Перенесено постов: {imported}</Text>
      </View>
      {!stopped && (
        <View>
          <Divider />
          <Button
            kind="text"
            color="danger"
            label="Остановить импорт"
            onPress={onStop}
            disabled={isBusy}
          />
        </View>
      )}
    </Card>
  );
}

const { space } = theme;

const styles = StyleSheet.create({
  hint: { marginHorizontal: space.sm },
  status: { gap: space.xs, padding: space.lg },
});
