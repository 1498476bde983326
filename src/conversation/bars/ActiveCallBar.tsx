/*
 * Draws the bar of an ongoing call as one pressable row: a tap anywhere on it, not just on the
 * last word, calls onJoin. The row hands the people to Faces, which shows the first few as
 * overlapping circles and sums up the rest in a number. The row's styles are fixed, while those of
 * the faces are built from the theme, since their rings must match the bar's surface.
 */
import { StyleSheet, View } from 'react-native';

import type { CallMedia, CallPeer } from '@/calls/types';
import { Pressable } from '@/platform/Pressable';
import { Icon, Avatar } from '@/ui/controls';
import { Text } from '@/ui/text';
import { useThemedStyles, type ThemeTokens } from '@/ui/theme';

import { BarFrame, Stripe } from './BarFrame';

interface ActiveCallBarProps {
  call: { callId: string; media?: CallMedia; people: CallPeer[] };
  onJoin: () => void;
}

const FACES = 3;
const FACE_SIZE = 24;
/**
 * A border in the surface colour that parts a face from the one beneath it. It adds to the size on
 * both sides: 24 + 2 * 2 = 28.
 */
const RING = 2;
/**
 * 8 + 2 * 2 = 12. Circles 28 wide then follow each other every 16, so the pictures of 24 cover one
 * another by 8.
 */
const OVERLAP = 8 + 2 * RING;

export function ActiveCallBar({ call: { media, people }, onJoin }: ActiveCallBarProps) {
  return (
    <BarFrame>
      <Pressable
        role="button"
        accessibilityLabel={`Идёт звонок, участников ${people.length}. Присоединиться`}
        onPress={onJoin}
        style={({ pressed }) => [row.body, pressed && row.pressed]}
      >
        <Stripe color="callAccept" />
        <Icon name={media === 'video' ? 'video' : 'phone'} size={18} color="callAccept" />
        <Text variant="caption" weight="medium" numberOfLines={1} style={row.label}>
          Идёт звонок
        </Text>
        <Faces people={people} />
        <Text variant="caption" weight="bold" color="callAccept" numberOfLines={1} style={row.join}>
          Присоединиться
        </Text>
      </Pressable>
    </BarFrame>
  );
}

function Faces({ people }: { people: CallPeer[] }) {
  const styles = useThemedStyles(createStyles);
  // Five people give three faces and "+2". With three or fewer this is zero or negative, and no
  // number is drawn.
  const others = people.length - FACES;
  return (
    <View style={styles.faces}>
      {people.slice(0, FACES).map(({ userId, name, avatar }) => (
        <View key={userId} style={styles.face}>
          <Avatar uri={avatar} name={name} size={FACE_SIZE} />
        </View>
      ))}
      {others > 0 && (
        <View style={[styles.face, styles.others]}>
          <Text allowFontScaling={false} muted weight="semibold" style={styles.number}>
            {`+${others}`}
          </Text>
        </View>
      )}
    </View>
  );
}

/**
 * Neither the label nor the join text shrinks, so on a narrow screen it is the faces that give
 * way.
 */
const row = StyleSheet.create({
  body: { flex: 1, alignSelf: 'stretch', flexDirection: 'row', alignItems: 'center', gap: 8 },
  pressed: { opacity: 0.6 },
  label: { flexGrow: 1, flexShrink: 0 },
  join: { flexShrink: 0 },
});

/**
 * The left padding of the faces makes up for the negative margin of the first one, which the
 * hidden overflow would otherwise cut. The height fits exactly one row of 28.
 */
const createStyles = ({ color, radius }: ThemeTokens) =>
  StyleSheet.create({
    // Those that find no room wrap out of sight.
    faces: {
      flexShrink: 1,
      flexDirection: 'row',
      flexWrap: 'wrap',
      justifyContent: 'flex-end',
      height: FACE_SIZE + 2 * RING,
      paddingLeft: OVERLAP,
      overflow: 'hidden',
    },
    face: {
      marginLeft: -OVERLAP,
      borderWidth: RING,
      borderRadius: radius.full,
      borderColor: color.surface,
      backgroundColor: color.surface,
    },
    others: {
      minWidth: FACE_SIZE + 2 * RING,
      height: FACE_SIZE + 2 * RING,
      alignItems: 'center',
      justifyContent: 'center',
      backgroundColor: color.border,
    },
    number: { fontSize: 11 },
  });
