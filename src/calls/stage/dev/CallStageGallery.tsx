/*
 * Shows the views of a call with made-up people and pictures, so that they can be looked at and
 * pressed without a call. A route parameter chooses between a wall of participant tiles and a
 * one-to-one stage with working controls. In both, presses that have nothing real to do write a
 * word into `said`, which is shown on the screen.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { Picture } from '@/platform/Picture';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { CallMediaFrame } from '../CallMediaFrame';
import { CallOneToOneStage } from '../CallOneToOneStage';
import { CallParticipantTile, type CallParticipantTileProps } from '../CallParticipantTile';
import { CallControlsRow } from '../controls/CallControlsRow';
import { controlInventory, type ControlSpec } from '../controls/controls';
import { TILE_CAPTION, type TileState } from '../tileLook';

const picture = (name: string) => (
  <Picture uri={`/media/photo/${name}.png`} onError={() => {}} style={styles.picture} />
);

/** What the two views of a call have in common, without a call. `tiles`: a participant's tile in all its states. */
export function CallStageGallery() {
  // The presence of the key decides, whatever its value.
  return 'tiles' in useLocalSearchParams() ? <Tiles /> : <Stage />;
}

/**
 * The width is part of each tile's key, so no two sizes may share one.
 */
const SIZES = [
  { width: 112, height: 63 },
  { width: 190, height: 190 },
  { width: 340, height: 192 },
];

/**
 * Each look overrides the defaults of a tile. The last ones come from the keys of TILE_CAPTION,
 * all but the first, so a state added after that one appears here by itself.
 */
const looks = (): Partial<CallParticipantTileProps>[] => [
  { video: picture('lake-sunset-640x480') },
  { video: picture('sea-sail-640x480'), speaking: true, pinned: true },
  { micEnabled: false, cameraOn: false },
  { micEnabled: false, cameraOn: false, speaking: true, name: 'Константин Константинопольский' },
  { video: picture('misty-mountains-640x480'), quality: 'poor', spotlighted: true, pinned: true },
  ...(Object.keys(TILE_CAPTION) as TileState[]).slice(1).map((state) => ({ state })),
];

/**
 * Draws each look in each size. A look is spread after the name and microphone, and so can replace
 * them, but before the handlers, which stay the same for all tiles.
 */
function Tiles() {
  const [said, setSaid] = useState('');
  return (
    <ScrollView style={styles.ground} contentContainerStyle={styles.tiles}>
      {SIZES.map((size) =>
        looks().map((look, i) => (
          <CallParticipantTile
            key={`${size.width} ${i}`}
            name="Елена Верескова"
            avatarUri={i % 2 ? '/media/portrait/person-3-160.png' : undefined}
            micEnabled
            {...size}
            {...look}
            onPress={() => setSaid('Нажато')}
            onDoublePress={() => setSaid('Нажато дважды')}
            onLongPress={() => setSaid('Нажато долго')}
          />
        )),
      )}
      <Text color="onMedia">{said}</Text>
    </ScrollView>
  );
}

function Stage() {
  // True means on: the microphone, one's own camera and the other person's.
  const [on, setOn] = useState({ mic: true, own: true, peer: true });
  const [said, setSaid] = useState('');
  // Works from the latest state, so quick presses in a row don't undo one another.
  const flip = (what: keyof typeof on) => setOn((now) => ({ ...now, [what]: !now[what] }));
  // Keyed by the ids that `controlInventory` gives for a video call of two; an id without an entry
  // here would not be drawn. The place of the loudspeaker serves to switch the other person's
  // picture.
  const controls: Record<string, ControlSpec> = {
    mic: { icon: 'mic', label: 'Микрофон', active: !on.mic, onPress: () => flip('mic') },
    camera: { icon: 'video', label: 'Своя камера', active: !on.own, onPress: () => flip('own') },
    speaker: {
      icon: 'user',
      label: 'Камера собеседника',
      active: !on.peer,
      onPress: () => flip('peer'),
    },
    flip: { icon: 'refresh-cw', label: 'Перевернуть', onPress: () => setSaid('Перевёрнуто') },
    chat: { icon: 'message-circle', label: 'Чат', onPress: () => setSaid('Чат') },
    minimize: { icon: 'minimize-2', label: 'Свернуть', onPress: () => setSaid('Свёрнуто') },
    end: { icon: 'phone-off', label: 'Завершить', tone: 'danger', onPress: () => setSaid('Конец') },
  };
  // The frame hands the stage the height of what lies below and whether the controls are hidden,
  // and hands the row its measures. Minimizing is offered once: as a control of its own when
  // expanded, otherwise as a menu entry, which also keeps the menu button in the row.
  return (
    <View style={styles.ground}>
      <CallMediaFrame
        callId=""
        bottomHostStyle={styles.bottom}
        renderStage={(bottomStackHeight, areControlsHidden) => (
          <CallOneToOneStage
            peerName="Елена Верескова"
            peerAvatar="/media/portrait/person-3-160.png"
            bottomStackHeight={bottomStackHeight}
            areControlsHidden={areControlsHidden}
            renderLocal={() => on.own && picture('cat-on-sill-480x640')}
            renderRemote={() => on.peer && picture('lake-sunset-640x960')}
          />
        )}
        renderControls={({ expanded, ...area }) => (
          <CallControlsRow
            {...area}
            ids={controlInventory({
              isVideo: true,
              isGroup: false,
              expanded,
            })}
            spec={controls}
            menuExtras={expanded ? [] : [{ text: 'Свернуть', icon: 'minimize-2' }]}
          />
        )}
      >
        <Text color="onMedia" style={styles.said}>
          {said}
        </Text>
      </CallMediaFrame>
    </View>
  );
}

/**
 * Pictures fill whatever holds them. The word on the stage lets touches through, and so does the
 * bottom strip except on its buttons.
 */
const styles = StyleSheet.create({
  picture: { position: 'absolute', width: '100%', height: '100%' },
  ground: { flex: 1, backgroundColor: theme.color.callStage },
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.space.sm, padding: theme.space.sm },
  bottom: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: theme.space.xl,
    flexDirection: 'row',
    justifyContent: 'center',
    pointerEvents: 'box-none',
  },
  said: { position: 'absolute', top: theme.space.xl, alignSelf: 'center', pointerEvents: 'none' },
});
