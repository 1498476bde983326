/*
 * Lays out a group call and turns touches on it into callbacks. The cards are filtered, a main
 * participant is chosen, and arrange() gives the mode and a place for the ids, from which tiles,
 * shared screen, footer and panel are drawn. The pin, page, fullscreen and panel state belong to
 * the parent and come back as props; the measured size and the previous main participant are kept
 * here. Corrections to the page wait until the stage is measured and the room is steady.
 */
import { useDeferredValue, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import type { Size } from '@/lib/geometry';
import { onHardwareBack } from '@/platform/hardwareBack';
import { LateSpinner } from '@/ui/controls/LateSpinner';
import { useExpanded } from '@/ui/layout/breakpoint';
import { useSize } from '@/ui/layout/useSize';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';
import { useLingering } from '@/ui/useLingering';
import { useStableFunctions } from '@/ui/useStableFunctions';

import { CallScreenShareStage } from '../share/CallScreenShareStage';
import { useShownShare } from '../share/useShownShare';
import { useChromePadding } from '../stage/chromePadding';
import type { CallView } from '../types';
import { arrange, chooseMain } from './arrangement/arrange';
import { offscreenSpeaker, pageOf } from './arrangement/paging';
import { CallParticipantsPanel, PANEL_MOVE_MS, sheetHeight } from './panel/ParticipantsPanel';
import { resolveMainParticipant } from './people/roster';
import { useGone } from './people/useGone';
import { RailHead } from './RailHead';
import { StageFooter } from './StageFooter';
import { TileLayer } from './TileLayer';
import type { ParticipantCard, ScreenShare } from './types';
import { usePageTurning } from './usePageTurning';

/** What the user changes by touching the stage. */
export interface StageActions {
  /**
   * Null takes the pin away.
   */
  onPin: (participantId: string | null) => void;
  onPage: (page: number) => void;
  onPanel: (isOpen: boolean) => void;
  onShare: (shareId: string) => void;
  onRail: (isCollapsed: boolean) => void;
  /**
   * Null leaves fullscreen.
   */
  onFullscreen: (participantId: string | null) => void;
  onMenu: (participantId: string) => void;
}

interface GroupStageProps extends StageActions {
  /** Everybody in the call, in their order. */
  cards: ParticipantCard[];
  shares: ScreenShare[];
  view: CallView;
  fullscreenId: string | null;
  activeSpeakerId: string | null;
  spotlightUserId: number | null;
  /** False while the room reconnects; nothing that the user has arranged changes then. */
  isSteady: boolean;
  /** Of the controls below; 0 until they have been measured. */
  bottomStackHeight: number;
}

/** A screen that is being turned is measured in several steps. */
const SETTLE_MS = 300;

/** Whom the stage shows, who of them is large, and where each stands. */
const useArrangement = (props: GroupStageProps, { width, height }: Size, expanded: boolean) => {
  const { cards, shares, view, fullscreenId } = props;
  const shown = view.hiddenSelf ? cards.filter(({ isLocal }) => !isLocal) : cards;
  const ids = shown.map(({ id }) => id);
  // The last choice goes back into chooseMain, so the next one can depend on who was large before.
  const [previousMain, setPreviousMain] = useState<string | null>(null);
  const mainId = chooseMain({
    shown,
    preferred: resolveMainParticipant(view.pinnedParticipantId, props.spotlightUserId),
    speaking: props.activeSpeakerId,
    previous: previousMain,
  });
  // Setting state while rendering makes React render this component again at once, before the
  // children. The condition ends the loop, provided that chooseMain, given its own answer as the
  // previous one, returns it again.
  if (mainId !== previousMain) setPreviousMain(mainId);
  const isSharing = shares.length > 0;
  const arranged = arrange({ ids, mainId, fullscreenId, isSharing, view, width, height, expanded });
  const { paging } = arranged;
  // Counts over all shown ids, not just those on the current page. Null while the layout has no
  // pages.
  const pageOfCard = (id: string) => (paging ? pageOf(ids, id, paging.pageSize) : null);
  return { shown, pageOfCard, ...arranged };
};

/** The picture of a group call, wherever its participants come from. */
export function GroupStage(props: GroupStageProps) {
  const { cards, shares, view, fullscreenId, activeSpeakerId } = props;
  const { pinnedParticipantId, participantPanelOpen, shareRailCollapsed } = view;
  // The button that opens it answers first: a panel full of people takes a slow phone some time.
  const isPanelOpen = useDeferredValue(participantPanelOpen);
  const expanded = useExpanded();
  const padding = useChromePadding(props.bottomStackHeight);
  const [size, measure] = useSize();
  const { width, height } = size;
  // The height of the controls goes into the padding, and the padding changes the size of the
  // stage. A size taken while that height is still 0 is therefore not final, and the page must not
  // be judged by it.
  const isMeasured = width > 0 && height > 0 && props.bottomStackHeight > 0;
  const { shown, pageOfCard, mode, places, paging, strip, screen } = useArrangement(
    props,
    size,
    expanded,
  );
  // In the expanded layout the panel stands beside the stage and covers nothing, so this concerns
  // the narrow one only.
  const isCovered = useCovering(!expanded && isPanelOpen, height);
  // A card without a place gets no tile. A covered one keeps its tile and is only marked as
  // hidden, on a copy, so that the arrangement's own place stays unchanged.
  const tiles = shown.flatMap((card) => {
    const place = places.get(card.id);
    if (!place) return [];
    return [{ card, place: isCovered(place.y) ? { ...place, isHidden: true } : place }];
  });

  // The memoised tiles compare their handlers by reference, so these must not be new functions on
  // each render.
  const act = useStableFunctions({
    // With "7" pinned, a press on "7" sends null and a press on "9" moves the pin there. The
    // panel's pin button uses the same function.
    onPress: (id: string) => props.onPin(id === pinnedParticipantId ? null : id),
    onDoublePress: (id: string) => props.onFullscreen(id === fullscreenId ? null : id),
    onLongPress: props.onMenu,
    onShowAll: () => props.onPanel(true),
    onClosePanel: () => props.onPanel(false),
  });
  const { onPress, onDoublePress, onLongPress, onShowAll } = act;
  const gestures = { onPress, onDoublePress, onLongPress };
  const { turn, sliding, swipe } = usePageTurning(paging, props.onPage);

  // In the gallery the arranged page counts: with view.page at 4 and paging.page at 2, the repair
  // stores 2. In the other modes both sides are the same value, so the stored page survives a
  // shared screen or fullscreen and is still there afterwards.
  const settledPage = mode === 'gallery' ? (paging?.page ?? 0) : view.page;
  usePageRepair(
    props.isSteady && isMeasured && settledPage !== view.page,
    settledPage,
    props.onPage,
  );
  // Back leaves fullscreen first and closes the panel on a later press. The two conditions exclude
  // each other, so one press can't do both.
  useBack(mode === 'fullscreen', () => props.onFullscreen(null));
  useBack(mode !== 'fullscreen' && participantPanelOpen, act.onClosePanel);
  // Gets all cards rather than the shown ones, so hiding one's own tile does not look like leaving
  // the call.
  const notice = useGone({
    cards,
    pinnedId: pinnedParticipantId,
    fullscreenId,
    isSteady: props.isSteady,
    onPinGone: () => props.onPin(null),
    onFullscreenGone: () => props.onFullscreen(null),
  });

  const ownId = cards.find(({ isLocal }) => isLocal)?.id;
  const speakerId = paging && offscreenSpeaker(paging.ids, activeSpeakerId, ownId);
  // The footer's hint needs a speaker outside the current page and a page to go to. If either is
  // missing this stays null and no hint is drawn.
  const speakerPage = speakerId ? pageOfCard(speakerId) : null;
  const speakerName = cards.find(({ id }) => id === speakerId)?.name ?? 'Участник';

  // Made once and placed below in one of two spots: over the stage when narrow, beside it when
  // expanded. It waits for a measured height, which it needs as stageHeight.
  const panel = height > 0 && (
    <CallParticipantsPanel
      open={isPanelOpen}
      rows={cards.map((card) => ({ ...card, page: pageOfCard(card.id) }))}
      expanded={expanded}
      stageHeight={height}
      currentPage={paging?.page ?? 0}
      onClose={act.onClosePanel}
      onTogglePin={onPress}
      onGoToPage={(page) => {
        // A narrow screen also closes the panel, which would otherwise lie over part of the page
        // just asked for.
        props.onPage(page);
        if (!expanded) props.onPanel(false);
      }}
      onMenu={onLongPress}
    />
  );
  const share = useShownShare(shares, view.activeShareId);

  return (
    <View style={[styles.screen, padding]}>
      <View style={styles.stage} onLayout={measure}>
        <TileLayer
          {...gestures}
          onPress={mode === 'fullscreen' ? undefined : onPress}
          tiles={tiles}
          width={width}
          height={height}
          strip={strip}
          total={shown.length}
          onShowAll={onShowAll}
          swipe={swipe}
          sliding={sliding}
        />
        {screen && share && (
          <CallScreenShareStage
            {...screen}
            track={share.track}
            sources={shares}
            activeId={share.id}
            onPick={props.onShare}
            isOwnShare={share.isOwn}
          />
        )}
        {screen && expanded && (
          <RailHead
            isFolded={shareRailCollapsed}
            onToggle={() => props.onRail(!shareRailCollapsed)}
          />
        )}
        {paging && (
          <StageFooter
            paging={paging}
            total={shown.length}
            expanded={expanded}
            speaker={speakerPage === null ? null : { name: speakerName, page: speakerPage }}
            onTurn={turn}
            onPage={props.onPage}
            onShowAll={onShowAll}
          />
        )}
        {!cards.length && (
          <View style={styles.joining}>
            <LateSpinner />
          </View>
        )}
        {!expanded && panel}
        {notice !== null && <Notice text={notice} />}
      </View>
      {expanded && panel}
    </View>
  );
}

/** What a panel over the lower part of the stage hides once it lies there. */
const useCovering = (isOpen: boolean, stageHeight: number) => {
  // While the panel slides in, the tiles behind it stay visible, and they are hidden only after
  // PANEL_MOVE_MS. On closing they come back at once, so the panel does not uncover an empty
  // stage.
  const isOpening = useLingering(!isOpen, PANEL_MOVE_MS);
  // With a stage of 800 and a sheet of 500 the edge is at 300. A tile that starts at 300 or lower
  // is hidden; one that starts at 290 stays, though most of it may be covered.
  const edge = stageHeight - sheetHeight(stageHeight);
  return (y: number) => !isOpening && y >= edge;
};

/** After people have left, the page that the user was on may be gone. */
const usePageRepair = (isWrong: boolean, page: number, onPage: (page: number) => void) => {
  // The timer has to use the page and callback of the latest render, yet must not start anew
  // whenever they change, so the effect depends on isWrong and a stable function.
  const { repair } = useStableFunctions({ repair: () => onPage(page) });
  useEffect(() => {
    if (!isWrong) return undefined;
    // If the page becomes right again within this time, as it can while a screen is being turned,
    // the cleanup cancels the repair and the user's page is kept.
    const timer = setTimeout(repair, SETTLE_MS);
    return () => clearTimeout(timer);
  }, [isWrong, repair]);
};

const useBack = (isOn: boolean, onBack: () => void) => {
  // Keeps one listener for as long as isOn holds, even when the caller passes a new function on
  // each render.
  const { back } = useStableFunctions({ back: onBack });
  useEffect(() => (isOn ? onHardwareBack(back) : undefined), [isOn, back]);
};

const Notice = ({ text }: { text: string }) => (
  <View role="status" style={styles.noticeRow}>
    <View style={styles.notice}>
      <Text
        variant="caption"
        color="onMedia"
        textBreakStrategy="balanced"
        style={styles.noticeText}
      >
        {text}
      </Text>
    </View>
  </View>
);

const { color, radius, space } = theme;

/**
 * With box-none the empty parts of the stage let touches through to what lies behind, while the
 * children still take theirs. The notice row takes none, so the tiles under it can still be
 * pressed.
 */
const styles = StyleSheet.create({
  screen: {
    ...StyleSheet.absoluteFill,
    flexDirection: 'row',
    gap: space.sm,
    paddingHorizontal: space.sm,
    backgroundColor: color.callStage,
    pointerEvents: 'box-none',
  },
  stage: { flex: 1, pointerEvents: 'box-none' },
  joining: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
  noticeRow: {
    position: 'absolute',
    top: space.sm,
    left: space.sm,
    right: space.sm,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  notice: {
    paddingHorizontal: space.lg,
    paddingVertical: space.sm,
    borderRadius: radius.pill,
    backgroundColor: color.callTile,
    boxShadow: '0 2px 12px rgba(0,0,0,0.5)',
  },
  noticeText: { textAlign: 'center' },
});
