/*
 * Draws a list of call participants that slides in beside the stage or up from its lower edge, and
 * hands each press back to its parent. The outer component stays mounted while it slides away,
 * then draws nothing. Its row callbacks travel down as one bundle through the list to the memoised
 * row, while each card is broken up into plain values on the way. Pins, pages and the open flag
 * are all owned by the parent; the only state created here directly is the progress of the slide.
 */
import { memo, useEffect, type ReactNode } from 'react';
import { StyleSheet, View, type ScrollViewProps } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';

import { ScrollView } from '@/platform/lists/ScrollView';
import { Pressable } from '@/platform/Pressable';
import { Avatar, Icon, Ionicon } from '@/ui/controls';
import { RowList } from '@/ui/list/RowList';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';
import { useLingering } from '@/ui/useLingering';
import { useStableFunctions } from '@/ui/useStableFunctions';

import { participantStatus } from './participantStatus';
import { qualityIsDegraded } from '../../room/health/quality';
import type { ParticipantCard } from '../types';

/** How long it takes to come and to go. */
export const PANEL_MOVE_MS = 200;
/**
 * Serves as both the column's width and the distance it slides sideways. If the two differed, the
 * column would stop short of the edge or run on past it.
 */
const PANEL_WIDTH = 300;
/**
 * A stage 800 high gives a sheet of 576, and the sheet slides by that same number.
 */
const SHEET_SHARE = 0.72;

/** On a phone it covers the lower part of the stage. */
export const sheetHeight = (stageHeight: number) => Math.round(stageHeight * SHEET_SHARE);

/**
 * Pages count from 0, while the label of the row's button adds 1: page 1 is read out as 2.
 */
interface ParticipantPanelRow extends ParticipantCard {
  /** The gallery's page that shows this participant; null while there is only one. */
  page: number | null;
}

/**
 * The panel and the list forward these as a rest object, so a callback added here reaches the row
 * without being named in between.
 */
interface RowActions {
  onTogglePin: (participantId: string) => void;
  onGoToPage: (page: number) => void;
  onMenu: (participantId: string) => void;
}

interface CallParticipantsPanelProps extends RowActions {
  open: boolean;
  rows: readonly ParticipantPanelRow[];
  /** It stands beside the stage; else it covers the lower part of it. */
  expanded: boolean;
  /**
   * Matters only while the panel isn't expanded: it sets the sheet's height and how far the sheet
   * has to slide.
   */
  stageHeight: number;
  currentPage: number;
  onClose: () => void;
}

/** Everybody in a group call, with what can be done about them. */
export function CallParticipantsPanel(props: CallParticipantsPanelProps) {
  const { open, rows, expanded, stageHeight, currentPage, onClose, ...actions } = props;
  // Has to outlast open by the length of the move, or the panel would vanish at once instead of
  // sliding away.
  const isShown = useLingering(open, PANEL_MOVE_MS);
  // 0 is out of sight and 1 is in place. It starts at 0 even when the panel mounts open, so the
  // first showing slides in too.
  const progress = useSharedValue(0);
  // The same value is sent towards a new goal each time, so a panel closed halfway turns round
  // from where it is and doesn't jump.
  useEffect(() => {
    progress.set(withTiming(open ? 1 : 0, { duration: PANEL_MOVE_MS }));
  }, [open, progress]);
  const height = sheetHeight(stageHeight);
  // With progress at 0.25, rest is 0.75: a column stands 225 to the right of its place, a sheet
  // 576 high stands 432 below it. The other axis is held at 0.
  const sliding = useAnimatedStyle(() => {
    const rest = 1 - progress.get();
    return {
      transform: [
        { translateX: expanded ? rest * PANEL_WIDTH : 0 },
        { translateY: expanded ? 0 : rest * height },
      ],
    };
  });
  // Stands below the hooks, since React needs them called in the same order on every render. The
  // component itself stays mounted, so progress survives until the next opening.
  if (!isShown) return null;
  return (
    <View style={expanded ? styles.column : [styles.sheet, { height }]}>
      <Animated.View
        role="region"
        aria-label="Участники"
        style={[styles.panel, expanded ? styles.columnCorners : styles.sheetCorners, sliding]}
      >
        <View style={styles.header}>
          <Text variant="title" weight="bold" color="onMedia">
            Участники
          </Text>
          <View style={styles.count}>
            <Text variant="caption" weight="semibold" color="onMedia">
              {rows.length}
            </Text>
          </View>
          <View style={styles.fill} />
          <PanelButton
            label="Закрыть список участников"
            hitSlop={10}
            onPress={onClose}
            style={styles.close}
          >
            <Icon name="x" size={18} color="onMedia" />
          </PanelButton>
        </View>
        <Rows rows={rows} currentPage={currentPage} {...actions} />
      </Animated.View>
    </View>
  );
}

interface RowsProps extends RowActions {
  rows: readonly ParticipantPanelRow[];
  currentPage: number;
}

function Rows({ rows, currentPage, ...actions }: RowsProps) {
  // The callbacks have to keep their identity between renders; otherwise the memo of every row
  // would fail whenever the parent passes new functions.
  const stable = useStableFunctions<RowActions>(actions);
  // A cameraOn that is undefined doesn't count as off, so no icon claims it. With currentPage 0, a
  // row on page 0 gets no jump button, a row on page 2 gets one that reads 3, and a null page
  // stays null.
  const renderRow = (row: ParticipantPanelRow) => (
    <Row
      {...stable}
      id={row.id}
      name={row.name}
      avatarUri={row.avatarUri}
      status={participantStatus(row)}
      isMuted={!row.micEnabled}
      hidesFace={row.cameraOn === false}
      isWeak={qualityIsDegraded(row.quality)}
      isPinned={row.pinned}
      otherPage={row.page === currentPage ? null : row.page}
    />
  );
  return (
    <RowList
      items={rows}
      keyOf={keyOf}
      renderRow={renderRow}
      renderScroller={renderScroller}
      footer={<View style={styles.end} />}
    />
  );
}

/**
 * Stands outside the component, like renderScroller below, so the list is given the same function
 * on every render.
 */
const keyOf = ({ id }: ParticipantPanelRow) => id;
const renderScroller = (props: ScrollViewProps) => (
  <ScrollView {...props} showsVerticalScrollIndicator={false} />
);

/**
 * Holds only primitives and callbacks, which memo can compare shallowly. An object built anew for
 * each render would make every row draw again.
 */
interface RowProps extends RowActions {
  id: string;
  name: string;
  avatarUri?: string;
  status: string;
  isMuted: boolean;
  hidesFace: boolean;
  isWeak: boolean;
  isPinned: boolean;
  /** Where to go to see this participant; null when they are in sight. */
  otherPage: number | null;
}

/** When somebody speaks, only their own row is drawn again. */
const Row = memo(function Row(props: RowProps) {
  const { id, name, avatarUri, status, isPinned, otherPage } = props;
  return (
    <View style={styles.row}>
      <Avatar uri={avatarUri} name={name} size={36} onAccent />
      <View style={styles.fill}>
        <Text color="onMedia" numberOfLines={1}>
          {name}
        </Text>
        <Text variant="caption" color="onMediaMuted" numberOfLines={1}>
          {status}
        </Text>
      </View>
      {props.isMuted && <Icon name="mic-off" size={15} color="danger" />}
      {props.hidesFace && <Icon name="video-off" size={15} color="onMediaMuted" />}
      {props.isWeak && <Icon name="wifi-off" size={15} color="onMediaMuted" />}
      {otherPage !== null && (
        <PanelButton
          label={`Перейти на страницу ${otherPage + 1}`}
          hitSlop={8}
          onPress={() => props.onGoToPage(otherPage)}
        >
          <Icon name="corner-up-right" size={16} color="onMedia" />
        </PanelButton>
      )}
      <PanelButton
        label={`${isPinned ? 'Открепить' : 'Закрепить'}: ${name}`}
        isSelected={isPinned}
        onPress={() => props.onTogglePin(id)}
      >
        <Ionicon name="pin" size={16} color={isPinned ? 'onAccent' : 'onMedia'} />
      </PanelButton>
      <PanelButton label={`Действия: ${name}`} onPress={() => props.onMenu(id)}>
        <Icon name="more-horizontal" size={16} color="onMedia" />
      </PanelButton>
    </View>
  );
});

interface PanelButtonProps {
  label: string;
  /**
   * Left out for buttons that aren't toggles, so that they carry no selected state at all rather
   * than a false one.
   */
  isSelected?: boolean;
  /**
   * Widens the touch area on each side of the 32 that are drawn: 8 makes it 48 across, 10 makes it
   * 52.
   */
  hitSlop?: number;
  onPress: () => void;
  style?: object;
  children: ReactNode;
}

/**
 * The order of the styles counts, as later ones win: the accent replaces the plain background, and
 * the caller's style beats both, which is how the closing button becomes transparent.
 */
const PanelButton = ({
  label,
  isSelected,
  hitSlop,
  onPress,
  style,
  children,
}: PanelButtonProps) => (
  <Pressable
    role="button"
    accessibilityLabel={label}
    aria-selected={isSelected}
    hitSlop={hitSlop}
    onPress={onPress}
    style={({ pressed }) => [
      styles.button,
      isSelected && styles.selected,
      style,
      pressed && styles.pressed,
    ]}
  >
    {children}
  </Pressable>
);

const { color, radius, space } = theme;

const styles = StyleSheet.create({
  fill: { flex: 1 },
  // The panel comes out from behind their edges.
  column: { width: PANEL_WIDTH, overflow: 'hidden' },
  sheet: { position: 'absolute', left: 0, right: 0, bottom: 0, overflow: 'hidden' },
  panel: { flex: 1, backgroundColor: color.callTile, overflow: 'hidden' },
  columnCorners: { borderRadius: radius.md },
  sheetCorners: { borderTopLeftRadius: radius.md, borderTopRightRadius: radius.md },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    padding: space.md,
  },
  count: {
    minWidth: 24,
    paddingHorizontal: space.sm,
    paddingVertical: 2,
    alignItems: 'center',
    borderRadius: radius.full,
    backgroundColor: color.onMediaTrack,
  },
  end: { height: space.lg },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    minHeight: 52,
    paddingHorizontal: space.md,
  },
  button: {
    width: 32,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
    backgroundColor: color.onMediaTrack,
  },
  close: { backgroundColor: 'transparent' },
  selected: { backgroundColor: color.accent },
  pressed: { opacity: 0.6 },
});
