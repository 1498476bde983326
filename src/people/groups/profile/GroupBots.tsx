/*
 * Draws the card with a group's bots, a row for each, and a last row that adds another. It holds
 * no state: the bots come from the caller, and a tap is handed back through openBot with the bot,
 * or through chooseBot. Without bots the last row stands alone, and has no line above it.
 */
import { StyleSheet, View } from 'react-native';

import type { BotSummary } from '@/bots/botEditorRoute';
import { Avatar } from '@/ui/controls';
import { Card } from '@/ui/layout/Card';
import { useContentCap } from '@/ui/layout/Screen';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { PictureRow } from './PictureRow';

interface GroupBotsProps {
  bots: readonly BotSummary[];
  openBot: (bot: BotSummary) => void;
  chooseBot: () => void;
}

export function GroupBots({ bots, openBot, chooseBot }: GroupBotsProps) {
  const cap = useContentCap();
  return (
    <View style={[styles.section, cap]}>
      <Card title="Боты">
        {bots.map((bot, at) => (
          <PictureRow
            key={bot.id}
            picture={<BotPicture uri={bot.avatar} />}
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
    </View>
  );
}

/** As wide as those of the members, so that all names stand in one line. */
function BotPicture({ uri, icon = 'cpu' }: { uri?: string | null; icon?: 'cpu' | 'plus' }) {
  // The avatar of 36 with a padding of 4 on both sides takes 44, the width PictureRow reckons with
  // when it indents its line. Change one of these and the others have to follow.
  return (
    <View style={styles.picture}>
      <Avatar uri={uri} size={36} fallbackIcon={icon} />
    </View>
  );
}

const { space } = theme;

const styles = StyleSheet.create({
  section: { paddingHorizontal: space.lg, paddingTop: space.xl },
  picture: { paddingHorizontal: 4 },
  name: { flex: 1 },
});
