/*
 * Shows the recent calls under a bar that switches between all and missed ones. The history hook
 * loads the entries and loads them again as circumstances change; the view filters what it has in
 * memory, so switching tabs asks the server for nothing. Rows are given the user's id, from which
 * they work out each call's direction.
 */
import { useCallback, useEffect, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { VoicePlayerBar } from '@/conversation/bars/VoicePlayerBar';
import { keepTrying } from '@/lib/keepTrying';
import { useIsWatched } from '@/navigation/useIsWatched';
import { selectMyUserId } from '@/session/selectors';
import { selectIsConnected } from '@/store/connectionSlice';
import { useAppSelector } from '@/store/hooks';
import { useAnswer } from '@/store/useAnswer';
import { IconButton, SegmentedTabs } from '@/ui/controls';
import { Button } from '@/ui/controls/Button';
import { EmptyNote } from '@/ui/layout/EmptyNote';
import { LoadingNote } from '@/ui/layout/LoadingNote';
import { Screen, useContentCap } from '@/ui/layout/Screen';
import { useBottomSlotPad } from '@/ui/layout/slotPads';
import { RowList } from '@/ui/list/RowList';
import { theme } from '@/ui/theme';

import { selectCallOnScreen } from '../selectors';
import { CallRow } from './CallRow';
import { callDirection, callGlyph } from './labels';
import { loadCallHistory, type CallHistoryEntry } from './requests';

interface CallsViewProps {
  /** Keeps the list clear of the bottom edge. */
  bottomSafe?: boolean;
  /**
   * Without it there is no back button, but its space remains.
   */
  onBack?: () => void;
}

type Filter = 'all' | 'missed';

const FILTERS: { key: Filter; label: string }[] = [
  { key: 'all', label: 'Все' },
  { key: 'missed', label: 'Пропущенные' },
];

/** The recent calls, each with a button that calls back. */
export function CallsView({ bottomSafe = false, onBack }: CallsViewProps) {
  const [filter, setFilter] = useState<Filter>('all');
  // The 0 is used while the store has no user id.
  const myId = useAppSelector(selectMyUserId) ?? 0;
  const { entries, hasFailed, reload } = useCallHistory();
  // Asks the same function that colours a row, so the filter and the red mark agree on what was
  // missed.
  const isMissed = useCallback(
    ({ outcome, callerId }: CallHistoryEntry) =>
      callGlyph(outcome, callDirection(myId, callerId)).missed,
    [myId],
  );
  // The list keeps its identity until the entries, the filter or the user changes, so other
  // renders don't hand the list new items.
  const listed = useMemo(
    () => (filter === 'missed' ? entries?.filter(isMissed) : entries) ?? [],
    [entries, filter, isMissed],
  );
  const renderRow = useCallback(
    (entry: CallHistoryEntry) => <CallRow entry={entry} myId={myId} />,
    [myId],
  );
  const cap = useContentCap();
  // Hooks can't be called conditionally, so this is worked out even when bottomSafe is false and
  // no footer uses it.
  const endSpace = useBottomSlotPad(theme.space.md);

  // Entries come first in the choice below: while there are any, even an empty list, they stay on
  // screen though hasFailed is set. The failure note with its retry button shows only when there
  // is nothing to display, and the loading note only before either.
  return (
    <Screen edges={TOP} maxWidth={null}>
      <View style={styles.bar}>
        <View style={styles.side}>
          {onBack && (
            <IconButton
              name="chevron-left"
              size={28}
              color="accent"
              accessibilityLabel="Назад"
              onPress={onBack}
            />
          )}
        </View>
        <SegmentedTabs
          tabs={FILTERS}
          selected={filter}
          onSelect={setFilter}
          accessibilityLabel="Фильтр звонков"
        />
        <View style={styles.side} />
      </View>
      <View style={[styles.content, cap]}>
        <VoicePlayerBar />
        {entries ? (
          <RowList
            items={listed}
            keyOf={keyOf}
            renderRow={renderRow}
            empty={<NoCalls filter={filter} />}
            footer={bottomSafe ? <View style={{ height: endSpace }} /> : undefined}
          />
        ) : hasFailed ? (
          <EmptyNote isAlone icon="phone-off" title="Не удалось загрузить">
            <Button label="Повторить" onPress={() => void reload()} />
          </EmptyNote>
        ) : (
          <LoadingNote isAlone />
        )}
      </View>
    </Screen>
  );
}

/**
 * Kept outside the component so that each render passes the same array.
 */
const TOP = ['top'] as const;

/**
 * Rows are told apart by callId, so it has to be unique within the list.
 */
const keyOf = ({ callId }: CallHistoryEntry) => callId;

/** Loaded with each look at it, when a call begins or ends meanwhile, and when the connection returns. */
const useCallHistory = () => {
  const { answer: entries, hasFailed, reload } = useAnswer(loadCallHistory);
  const isWatched = useIsWatched();
  const isConnected = useAppSelector(selectIsConnected);
  const isInCall = useAppSelector(selectCallOnScreen);
  // isConnected and isInCall aren't read in the effect. They are listed so that a change in either
  // runs it again: when a call ends, the previous attempt is cleaned up through what keepTrying
  // returned, and a new one starts. While the view isn't watched nothing is started.
  useEffect(() => {
    if (isWatched) return keepTrying(reload);
  }, [isWatched, isConnected, isInCall, reload]);
  return { entries, hasFailed, reload };
};

/**
 * An empty missed list may hide other calls, so it says only that none were missed; the hint on
 * how to call belongs to the full list.
 */
const NoCalls = ({ filter }: { filter: Filter }) =>
  filter === 'missed' ? (
    <EmptyNote icon="phone-missed" title="Пропущенных нет" />
  ) : (
    <EmptyNote
      icon="phone"
      title="Звонков пока нет"
      text="Позвоните из чата или профиля собеседника"
    />
  );

/**
 * Both sides of the bar are 44 wide, filled or not, which keeps the tabs in the middle with or
 * without a back button.
 */
const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: 56,
    paddingHorizontal: theme.space.sm,
  },
  side: { width: 44, alignItems: 'center' },
  content: { flex: 1 },
});
