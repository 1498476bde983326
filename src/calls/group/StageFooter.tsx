/*
 * Draws the controls under a paged gallery: the page indicator in the middle, the chip for the
 * full list on the right and, above them, a hint when somebody speaks on another page. Touches go
 * back to the parent through callbacks, and no state is kept. The indicator moves by one step
 * through onTurn, while the hint names its page through onPage.
 */
import { StyleSheet, View } from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Icon } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { PAGE_INDICATOR_HEIGHT, type CallPaging } from './arrangement/paging';
import { CallPageIndicator } from './CallPageIndicator';
import { ShowAllChip } from './ShowAllChip';

interface StageFooterProps {
  paging: CallPaging;
  total: number;
  expanded: boolean;
  /** Whoever speaks on another page. */
  speaker: { name: string; page: number } | null;
  onTurn: (by: 1 | -1) => void;
  onPage: (page: number) => void;
  onShowAll: () => void;
}

/** Under a gallery of several pages. */
export function StageFooter(props: StageFooterProps) {
  const { paging, total, expanded, speaker, onTurn, onPage, onShowAll } = props;
  // The empty side on the left balances the one with the chip. Both have flex 1, so the indicator
  // stays in the middle however wide the chip becomes. The chip counts those who are not on this
  // page: 14 in all with 6 here gives "+8".
  return (
    <View style={styles.footer}>
      {speaker && <SpeakerHint {...speaker} onPress={() => onPage(speaker.page)} />}
      <View style={styles.row}>
        <View style={styles.side} />
        <CallPageIndicator
          page={paging.page}
          pageCount={paging.pageCount}
          onPrevious={() => onTurn(-1)}
          onNext={() => onTurn(1)}
          showArrows={expanded}
        />
        <View style={styles.side}>
          <ShowAllChip total={total} hidden={total - paging.ids.length} onPress={onShowAll} />
        </View>
      </View>
    </View>
  );
}

interface SpeakerHintProps {
  name: string;
  /**
   * From 0; the accessibility label adds 1, so page 2 is read out as 3.
   */
  page: number;
  onPress: () => void;
}

/**
 * A long name is cut to one line and shrinks, so the call to go there keeps its full width.
 */
const SpeakerHint = ({ name, page, onPress }: SpeakerHintProps) => (
  <Pressable
    role="button"
    accessibilityLabel={`${name} говорит на странице ${page + 1}. Перейти`}
    onPress={onPress}
    style={({ pressed }) => [styles.hint, pressed && styles.pressed]}
  >
    <Icon name="volume-2" size={14} color="callSpeaking" />
    <Text variant="caption" color="onMedia" numberOfLines={1} style={styles.name}>
      {name} говорит
    </Text>
    <Text variant="caption" weight="bold" color="callSpeaking">
      Перейти
    </Text>
  </Pressable>
);

const { color, radius, space } = theme;

/**
 * The footer lies over the tiles, so it, its row and its sides use box-none: touches between the
 * controls reach the tiles.
 */
const styles = StyleSheet.create({
  footer: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    alignItems: 'center',
    // Above the names on the tiles.
    gap: 40,
    pointerEvents: 'box-none',
  },
  row: {
    flexDirection: 'row',
    alignSelf: 'stretch',
    alignItems: 'center',
    height: PAGE_INDICATOR_HEIGHT,
    pointerEvents: 'box-none',
  },
  side: { flex: 1, alignItems: 'flex-end', pointerEvents: 'box-none' },
  hint: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    maxWidth: '92%',
    height: 36,
    paddingHorizontal: space.lg,
    borderRadius: radius.full,
    backgroundColor: color.callTile,
    boxShadow: '0 2px 12px rgba(0,0,0,0.5)',
  },
  name: { flexShrink: 1 },
  pressed: { opacity: 0.6 },
});
