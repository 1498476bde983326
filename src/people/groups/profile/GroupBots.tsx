import { StyleSheet, View } from 'react-native';

import type { BotSummary } from '@/bots/botEditorRoute';
import { Pressable } from '@/platform/Pressable';
import { Avatar, TileRow } from '@/ui/controls';
import { Card } from '@/ui/layout/Card';
import { useContentCap } from '@/ui/layout/Screen';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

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
        {bots.map((bot) => (
          <Pressable
            key={bot.id}
            role="button"
            onPress={() => openBot(bot)}
            style={({ pressed }) => [styles.row, pressed && styles.pressed]}
          >
            <Avatar uri={bot.avatar} size={36} fallbackIcon="cpu" />
            <Text numberOfLines={1} style={styles.name}>
              {bot.name}
              {bot.handle && <Text muted> @{bot.handle}</Text>}
            </Text>
          </Pressable>
        ))}
        <TileRow
          role="button"
          icon="plus"
          label="Добавить бота"
          color="accent"
          onPress={chooseBot}
        />
      </Card>
    </View>
  );
}

const { space } = theme;

const styles = StyleSheet.create({
  section: { paddingHorizontal: space.lg, paddingTop: space.xl },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    minHeight: 56,
    paddingHorizontal: space.lg,
  },
  pressed: { opacity: 0.5 },
  name: { flex: 1 },
});
