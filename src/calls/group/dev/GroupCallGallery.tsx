/*
 * Shows the real group stage with invented participants, so that its layouts can be tried without
 * a call. Route parameters give the starting state, which then lives in this component. Each
 * render builds the cards from the numbers of those present and hands them to `GroupStage`, whose
 * callbacks write back into the same state. The buttons change who is there, who speaks and which
 * view is preferred.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { clipped } from '@/platform/clipped';
import { Picture } from '@/platform/Picture';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { DEFAULT_CALL_VIEW } from '../../slice';
import { CallMediaFrame } from '../../stage/CallMediaFrame';
import type { ControlSpec } from '../../stage/controls/controls';
import { RoundToggle } from '../../stage/controls/RoundToggle';
import type { CallModePreference, CallView } from '../../types';
import { GroupStage } from '../GroupStage';
import type { ParticipantCard } from '../types';

/**
 * The first name goes to number 0, the local user. From the eleventh participant on, names repeat
 * while ids stay distinct.
 */
const PEOPLE = [
  'Вы',
  'Максим Дроздов',
  'Елена Верескова',
  'Николай Вересков',
  'Даша Верескова',
  'Лёша Рябинин',
  'Катя Лисовская',
  'Тимур Валеев',
  'Ольга Ветлугина',
  'Константин Константинопольский',
];
const portrait = (id: number, size: number) => `/media/portrait/person-${id}-${size}.png`;

/**
 * Numbers start at 0 and ids at 1. The remainders spread the states over the cards: ids 4 and 8
 * have no camera, 3, 6 and 9 are muted, 6 has a poor connection, 7 is spotlighted and 9 is
 * reconnecting.
 */
const cardOf = (number: number): ParticipantCard => {
  const hasCamera = number % 4 !== 3;
  return {
    id: String(number + 1),
    isLocal: number === 0,
    name: PEOPLE[number % PEOPLE.length],
    avatarUri: number % 2 ? portrait(number + 1, 160) : undefined,
    cameraOn: hasCamera,
    micEnabled: number % 3 !== 2,
    speaking: false,
    pinned: false,
    spotlighted: number === 6,
    quality: number === 5 ? 'poor' : 'good',
    state: number === 8 ? 'reconnecting' : 'live',
    video: hasCamera ? (
      <Picture uri={portrait(number + 1, 640)} onError={() => {}} style={styles.picture} />
    ) : undefined,
  };
};

/**
 * Text that isn't a number gives NaN; as `people` that makes an empty call.
 */
const numberIn = (text: string | undefined, otherwise: number) =>
  text === undefined ? otherwise : Number(text);

/**
 * The stage of a group call with so many made-up `people`, in a `mode` and on a `page`; `pinned`, `full` and
 * `speaker` are numbers of theirs. The buttons below let somebody in, out and speak.
 */
export function GroupCallGallery() {
  // Read for initial state only: later changes to the parameters don't reset a mounted gallery.
  const params = useLocalSearchParams<Record<string, string>>();
  const [here, setHere] = useState(() =>
    Array.from({ length: numberIn(params.people, 4) }, (_, number) => number),
  );
  // An id, not an index; 0 stands for nobody and reaches the stage as null.
  const [speaker, setSpeaker] = useState(numberIn(params.speaker, 0));
  const [fullscreenId, setFullscreenId] = useState<string | null>(params.full ?? null);
  // The mode is cast without a check, and for `panel` the mere presence of the parameter opens it.
  const [view, setView] = useState<CallView>({
    ...DEFAULT_CALL_VIEW,
    callId: '',
    modePreference: (params.mode as CallModePreference | undefined) ?? null,
    page: numberIn(params.page, 0),
    pinnedParticipantId: params.pinned ?? null,
    participantPanelOpen: 'panel' in params,
  });
  // Merges into the latest view, so several changes in a row don't overwrite one another.
  const change = (part: Partial<CallView>) => setView((before) => ({ ...before, ...part }));
  // The line at the top; asking for a participant's menu replaces it with that one's id, in place
  // of a real menu.
  const [said, setSaid] = useState('Семья · 12:34');

  // Speaking and pinned are laid over what `cardOf` returns, since they depend on state and not on
  // the number.
  const cards = here.map(cardOf).map((card) => ({
    ...card,
    speaking: card.id === String(speaker),
    pinned: card.id === view.pinnedParticipantId,
  }));
  const controls: ControlSpec[] = [
    {
      icon: 'user-plus',
      label: 'Вошёл',
      // One above the highest number present, so no two cards share an id: 0, 2, 3 are joined by
      // 4. The -1 lets an empty call start again at 0.
      onPress: () => setHere((now) => [...now, Math.max(-1, ...now) + 1]),
    },
    {
      icon: 'user-minus',
      label: 'Вышел',
      // Removes whoever is second, so the user at the front stays: 0, 1, 2, 3 becomes 0, 2, 3.
      // With one left, nothing changes.
      onPress: () => setHere((now) => now.filter((_, i) => i !== 1)),
    },
    {
      icon: 'volume-2',
      label: 'Говорит',
      // With four people and ids 1 to 4, goes 1, 2, 3, 4 and back to 1; from 0 it starts at 1.
      onPress: () => setSpeaker((now) => (now % here.length) + 1),
    },
    {
      icon: 'layout',
      label: 'Вид',
      // With no preference yet, the first press chooses the speaker view; after that the two
      // alternate.
      onPress: () =>
        change({ modePreference: view.modePreference === 'speaker' ? 'gallery' : 'speaker' }),
    },
  ];
  return (
    <View style={styles.screen}>
      <CallMediaFrame
        callId=""
        bottomHostStyle={styles.controls}
        renderStage={(bottomStackHeight) => (
          <GroupStage
            cards={cards}
            shares={[]}
            view={view}
            fullscreenId={fullscreenId}
            activeSpeakerId={speaker ? String(speaker) : null}
            spotlightUserId={null}
            isSteady
            bottomStackHeight={bottomStackHeight}
            onPin={(pinnedParticipantId) => change({ pinnedParticipantId })}
            onPage={(page) => change({ page })}
            onPanel={(participantPanelOpen) => change({ participantPanelOpen })}
            onShare={(activeShareId) => change({ activeShareId })}
            onRail={(shareRailCollapsed) => change({ shareRailCollapsed })}
            onFullscreen={setFullscreenId}
            onMenu={(id) => setSaid(`Меню ${id}`)}
          />
        )}
        renderControls={({ onFocus }) => (
          <View style={styles.row}>
            {controls.map((control) => (
              <RoundToggle key={control.label} {...control} onFocus={onFocus} />
            ))}
          </View>
        )}
      />
      <View style={[styles.bar, { top: 24 }]}>
        <Text color="onMedia" weight="semibold">
          {said}
        </Text>
      </View>
    </View>
  );
}

/**
 * `box-none` lets touches beside the buttons through to the stage, although the controls' box
 * spans the full width.
 */
const styles = StyleSheet.create({
  picture: { position: 'absolute', width: '100%', height: '100%' },
  screen: { flex: 1, ...clipped, backgroundColor: theme.color.callStage },
  bar: { position: 'absolute', left: 0, right: 0, height: 40, alignItems: 'center' },
  controls: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 24,
    flexDirection: 'row',
    justifyContent: 'center',
    pointerEvents: 'box-none',
  },
  row: { flexDirection: 'row', gap: theme.space.lg },
});
