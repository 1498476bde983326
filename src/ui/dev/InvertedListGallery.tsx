/*
 * Puts an inverted list through its changes: buttons add rows before the newest, right behind it
 * or after the oldest, drop the newest, and scroll by offset or key. The rows live in one state
 * array, newest first, and each is made from its number alone, which also gives its key. What the
 * list reports through its callbacks goes into state and shows in the caption line, while
 * scrolling goes the other way, through the list's handle.
 */
import { memo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';

import { Button } from '../controls/Button';
import { FormField } from '../controls/FormField';
import { Screen } from '../layout/Screen';
import { InvertedList, type InvertedListHandle } from '../list/InvertedList';
import { Text } from '../text';
import { useThemedStyles, type ThemeTokens } from '../theme';

interface Row {
  number: number;
  text: string;
}

const START = 10_000;
/**
 * Row 1 repeats it eleven times: 7919 % 101 is 41, (41 + 101) % 12 is 10, and one is added.
 */
const LINE = 'Съешь ещё этих мягких французских булок. ';
/**
 * Added to the top padding of a pressed row; `paddingTop` wins over the `padding` of `row`, so the
 * other sides stay as they are.
 */
const GROWTH = 150;

/** Of one to twelve lines, in an order that looks like chance and is always the same. */
const rowOf = (number: number): Row => ({
  number,
  text: LINE.repeat(1 + ((((number * 7919) % 101) + 101) % 12)),
});

/** The newest first, from one number down to another. */
const rowsBetween = (newest: number, oldest: number) =>
  Array.from({ length: newest - oldest + 1 }, (_, i) => rowOf(newest - i));

const keyOf = ({ number }: Row) => String(number);
/** Nothing better than a guess, as with real messages. */
const estimateHeight = () => 120;
/**
 * Outside the component, so it stays the same function while scrolling renders the gallery again.
 * Rows keep their objects too, which lets the memo of `GalleryRow` hold.
 */
const renderRow = (row: Row) => <GalleryRow row={row} />;

/** The bare list with plain texts, and buttons for all that can happen to it. */
export function InvertedListGallery() {
  const styles = useThemedStyles(createStyles);
  const list = useRef<InvertedListHandle>(null);
  // Passed as a function, so the ten thousand rows are built for the first render only.
  const [rows, setRows] = useState(() => rowsBetween(START, 1));
  const [wanted, setWanted] = useState('');
  const [offset, setOffset] = useState(0);
  const [visible, setVisible] = useState<string[]>([]);
  const [ends, setEnds] = useState(0);

  const addNewer = (count: number) =>
    setRows(([newest, ...others]) => [
      ...rowsBetween(newest.number + count, newest.number + 1),
      newest,
      ...others,
    ]);
  /** As after a long absence, when the newest ones are there first. */
  const fillIn = () =>
    setRows(([newest, ...others]) => {
      // Fractions fit between two whole numbers without taking their keys: behind 10000 come
      // 9999.999 down to 9999.8. `repeat` drops the fraction of its count, so these rows still get
      // whole lines.
      const missed = Array.from({ length: 200 }, (_, i) => rowOf(newest.number - (i + 1) / 1000));
      return [newest, ...missed, ...others];
    });
  const addOlder = () =>
    setRows((held) => {
      // From 1 the numbers go on to 0 and down to -49. A remainder keeps the sign of a negative
      // number, which is why `rowOf` adds 101 before taking the second one.
      const { number } = held[held.length - 1];
      return [...held, ...rowsBetween(number - 1, number - 50)];
    });

  return (
    <Screen edges={['top']}>
      <View style={styles.tools}>
        <Button label="1 новая" onPress={() => addNewer(1)} />
        <Button label="60 новых" onPress={() => addNewer(60)} />
        <Button label="200 за новой" onPress={fillIn} />
        <Button label="50 старых" onPress={addOlder} />
        <Button label="Убрать новую" onPress={() => setRows((held) => held.slice(1))} />
        <Button label="Вниз" onPress={() => list.current?.scrollToOffset(0, true)} />
        <Button label="Найти" onPress={() => list.current?.scrollToKey(wanted, true)} />
        <Button label="Найти сразу" onPress={() => list.current?.scrollToKey(wanted, false)} />
        <View style={styles.wanted}>
          <FormField placeholder="Строка" value={wanted} onChangeText={setWanted} />
        </View>
      </View>
      <Text variant="caption" muted role="status" numberOfLines={1} style={styles.state}>
        {`${Math.round(offset)} px · начало: ${ends} · видны: ${visible.join(' ')}`}
      </Text>
      <InvertedList
        ref={list}
        items={rows}
        keyOf={keyOf}
        renderRow={renderRow}
        estimateHeight={estimateHeight}
        insetNewest={8}
        onScroll={setOffset}
        onHalfVisible={setVisible}
        onNearOldest={() => setEnds((count) => count + 1)}
      />
    </Screen>
  );
}

/** A press lets it grow. */
const GalleryRow = memo(function GalleryRow({ row }: { row: Row }) {
  const styles = useThemedStyles(createStyles);
  // Kept by the mounted row and not in `Row`: once unmounted, a row comes back at its first
  // height.
  const [isGrown, setGrown] = useState(false);
  return (
    <Pressable
      role="listitem"
      aria-label={String(row.number)}
      onPress={() => setGrown(!isGrown)}
      style={[styles.row, isGrown && styles.grown]}
    >
      <Text>{`${row.number}. ${row.text}`}</Text>
    </Pressable>
  );
});

const createStyles = ({ color, space }: ThemeTokens) =>
  StyleSheet.create({
    tools: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm, padding: space.sm },
    wanted: { width: 120 },
    state: { paddingHorizontal: space.sm },
    row: {
      padding: space.md,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderColor: color.border,
    },
    grown: { paddingTop: space.md + GROWTH },
  });
