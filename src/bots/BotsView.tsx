import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';

import { useOpenEditor } from '@/navigation/openFunctions';
import { PaneOrScreen } from '@/navigation/PaneOrScreen';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector } from '@/store/hooks';
import { Card, CardLine } from '@/ui/cards';
import { Avatar, IconButton } from '@/ui/controls';
import { Button } from '@/ui/controls/Button';
import { EmptyNote } from '@/ui/layout/EmptyNote';
import { LoadingNote } from '@/ui/layout/LoadingNote';
import { useContentCap } from '@/ui/layout/Screen';
import { theme } from '@/ui/theme';
import { useHasPassed } from '@/ui/useHasPassed';

import type { BotSummary } from './botEditorRoute';
import { useOwnBots } from './useOwnBots';

/** A connection that is still being made is no failure. */
const CONNECTING_MS = 3000;

interface BotsViewProps {
  embedded?: boolean;
  onBack?: () => void;
}

/** The bots that the user owns. */
export function BotsView({ embedded, onBack }: BotsViewProps) {
  const column = useContentCap();
  const openEditor = useOpenEditor();
  // In the pane it is built anew after each editor that was opened from it.
  const [bots, setBots] = useState<BotSummary[] | null | undefined>(undefined);
  useOwnBots(setBots);
  const create = () => openEditor({ screen: 'newBot' });
  return (
    <PaneOrScreen
      title="Мои боты"
      embedded={embedded}
      onBack={onBack}
      right={<IconButton name="plus" accessibilityLabel="Создать бота" onPress={create} />}
    >
      <ScrollView contentContainerStyle={[column, styles.column]}>
        {bots?.length ? (
          <Card>
            {bots.map((bot, index) => (
              <CardLine
                key={bot.id}
                picture={<Avatar uri={bot.avatar} size={40} fallbackIcon="cpu" />}
                text={bot.name}
                detail={bot.handle ? `@${bot.handle}` : `Бот · #${bot.id}`}
                onPress={() => openEditor({ screen: 'botEditor', bot })}
                divided={index > 0}
                leads
              />
            ))}
          </Card>
        ) : (
          <NoBots answer={bots} onCreate={create} />
        )}
      </ScrollView>
    </PaneOrScreen>
  );
}

/** `answer` is null when the bots couldn't be had, and nothing while they are on their way. */
function NoBots({ answer, onCreate }: { answer?: BotSummary[] | null; onCreate: () => void }) {
  const isOffline = !useAppSelector(selectIsConnected);
  const hasWaited = useHasPassed(CONNECTING_MS);
  const hasFailed = answer === null || (!answer && isOffline && hasWaited);
  if (!answer && !hasFailed) {
    return <LoadingNote isAlone />;
  }
  return (
    <EmptyNote
      isAlone
      icon="cpu"
      title={hasFailed ? 'Не удалось загрузить' : 'Пока нет ботов'}
      text={
        hasFailed
          ? 'Проверьте связь и попробуйте снова.'
          : 'Бот шлёт сообщения в группы через HTTP — например, алерты из CI и мониторинга.'
      }
    >
      <Button label="Создать бота" onPress={onCreate} />
    </EmptyNote>
  );
}

const { space } = theme;

const styles = StyleSheet.create({
  column: { flexGrow: 1, paddingVertical: space.xl, paddingHorizontal: space.lg },
});
