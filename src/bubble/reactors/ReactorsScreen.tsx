/*
 * Turns the route's parameters into a target, loads its reactors through `useReactors` and lists
 * them with a spinner, a note or a retry in place of missing rows. A press on a row opens that
 * user's profile. The callbacks handed down to the rows are kept stable so that the memoized row
 * can skip drawing when more pages arrive.
 */
import { Stack } from 'expo-router';
import { memo, useCallback } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';

import {
  reactionEmoji,
  reactorKey,
  reactorName,
  type ReactorItem,
  reactorsTarget,
  type ReactorsTarget,
  reactorsTitle,
  reactorTime,
} from '@/messages/reactions/reactors';
import { useOpenFromModal } from '@/navigation/useOpenFromModal';
import { useParams } from '@/navigation/useParams';
import { Pressable } from '@/platform/Pressable';
import { Avatar } from '@/ui/controls';
import { Button } from '@/ui/controls/Button';
import { Screen } from '@/ui/layout/Screen';
import { RowList } from '@/ui/list/RowList';
import { Text } from '@/ui/text';
import { useTheme, useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { useReactors } from './useReactors';

/** Who reacted to a message, a post or a story, and how. */
export function ReactorsScreen() {
  // The target is null when the parameters name none; the list then shows its failed state. Its
  // JSON serves as the key below, because `useReactors` keeps its rows in state and has to be
  // mounted anew for another target, while an equal target in a new object keeps them.
  const target = reactorsTarget(useParams());
  return (
    <Screen background="surface">
      <Stack.Screen options={{ title: reactorsTitle(target?.reaction) }} />
      <Reactors key={JSON.stringify(target)} target={target} />
    </Screen>
  );
}

function Reactors({ target }: { target: ReactorsTarget | null }) {
  const styles = useThemedStyles(createStyles);
  const { rows, hasMore, phase, loadMore, retry } = useReactors(target);
  const openFromModal = useOpenFromModal();
  // Stays the same as long as `openFromModal` does, and `renderRow` depends on it in turn.
  const openProfile = useCallback(
    (userId: number) => openFromModal({ kind: 'user', userId }, { keepCaller: true }),
    [openFromModal],
  );
  const renderRow = useCallback(
    (reactor: ReactorItem) => <Reactor reactor={reactor} onPress={openProfile} />,
    [openProfile],
  );

  // The footer spinner stands for a further page, the one in `empty` for the first. Retry is
  // offered just with a target, since without one `load` returns before it sends anything.
  return (
    <RowList
      items={rows}
      keyOf={reactorKey}
      renderRow={renderRow}
      onNearEnd={loadMore}
      footer={hasMore ? <Spinner /> : undefined}
      empty={
        <View style={styles.empty}>
          {phase === 'loading' && <Spinner />}
          {phase === 'ready' && <Text muted>Пока никто не отреагировал</Text>}
          {phase === 'failed' && (
            <>
              <Text muted>Не удалось загрузить список</Text>
              {target && <Button kind="text" label="Повторить" onPress={retry} />}
            </>
          )}
        </View>
      }
    />
  );
}

function Spinner() {
  const { color, space } = useTheme();
  return <ActivityIndicator color={color.accent} style={{ margin: space.lg }} />;
}

interface ReactorProps {
  reactor: ReactorItem;
  onPress: (userId: number) => void;
}

/**
 * Takes `onPress` with the user id as its argument, so that one function serves all rows and the
 * memo isn't defeated by a closure per row.
 */
const Reactor = memo(function Reactor({ reactor, onPress }: ReactorProps) {
  const styles = useThemedStyles(createStyles);
  const name = reactorName(reactor);
  const emoji = reactionEmoji(reactor.reaction);
  const time = reactorTime(reactor.ts);
  // The time is spread in as zero or one entry, so a missing time leaves no stray comma: name and
  // reaction alone are joined.
  const label = [name, `реакция ${emoji}`, ...(time ? [time] : [])].join(', ');
  return (
    <Pressable
      role="button"
      accessibilityLabel={`${label}. Открыть профиль`}
      onPress={() => onPress(reactor.userId)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <Avatar uri={reactor.avatar} name={name} size={44} />
      <View style={styles.text}>
        <Text variant="title" numberOfLines={1}>
          {name}
        </Text>
        {!!time && (
          <Text variant="caption" muted numberOfLines={1}>
            {time}
          </Text>
        )}
      </View>
      <Text size={22}>{emoji}</Text>
    </Pressable>
  );
});

/**
 * The text takes the free width with `flex: 1`, which keeps the emoji at the right edge and cuts a
 * long name to one line.
 */
const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: space.md,
      minHeight: 60,
      paddingHorizontal: space.lg,
      paddingVertical: space.sm,
    },
    pressed: { backgroundColor: color.overlay },
    text: { flex: 1, gap: 2 },
    empty: { alignItems: 'center', gap: space.sm, paddingTop: 120, paddingHorizontal: space.xl },
  });
