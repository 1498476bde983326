/*
 * Draws a card with a row for each bot of a chat, and a last row for adding another. It keeps no
 * state and sends no requests: a tap on a bot hands that bot to openBot, the last row calls
 * chooseBot, and what follows is up to whoever renders the card.
 */
import { StyleSheet, View } from 'react-native';

import { Card, PictureRow } from '@/ui/cards';
import { Avatar } from '@/ui/controls';
import { Text } from '@/ui/text';

import type { BotSummary } from '../botEditorRoute';

interface ChatBotsProps {
  title?: string;
  bots: readonly BotSummary[];
  openBot: (bot: BotSummary) => void;
  chooseBot: () => void;
}

/** The bots of a group or channel, and the way to add one. */
export function ChatBots({ title = 'Боты', bots, openBot, chooseBot }: ChatBotsProps) {
  // A row is divided only when another stands before it: two bots get false and true, and the last
  // row gets true. Without bots the last row stands alone and undivided.
  return (
    <Card title={title}>
      {bots.map((bot, at) => (
        <PictureRow
          key={bot.id}
          picture={<BotPicture uri={bot.avatar} />}
          accessibilityLabel={`Бот ${bot.name}`}
          onPress={() => openBot(bot)}
          divided={at > 0}
        >
          <Text numberOfLines={1} style={styles.name}>
            {bot.name}
            {bot.handle && <Text muted> @{bot.handle}</Text>}
          </Text>
        </PictureRow>
      ))}
      <PictureRow
        picture={<BotPicture icon="plus" />}
        onPress={chooseBot}
        divided={bots.length > 0}
      >
        <Text color="accent">Добавить бота</Text>
      </PictureRow>
    </Card>
  );
}

/** As wide as those of the members, so that all names stand in one line. */
function BotPicture({ uri, icon = 'cpu' }: { uri?: string | null; icon?: 'cpu' | 'plus' }) {
  return (
    <View style={styles.picture}>
      <Avatar uri={uri} size={36} fallbackIcon={icon} />
    </View>
  );
}

/**
 * 4 on both sides of a picture of size 36 makes 44 across.
 */
const styles = StyleSheet.create({
  picture: { paddingHorizontal: 4 },
  name: { flex: 1 },
});
