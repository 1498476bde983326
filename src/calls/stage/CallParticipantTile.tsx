import { useEffect, useState, type ReactNode } from 'react';
import {
  StyleSheet,
  View,
  type PressableProps,
  type StyleProp,
  type ViewStyle,
} from 'react-native';

import { Pressable } from '@/platform/Pressable';
import { Avatar } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';
import { useHasPassed } from '@/ui/useHasPassed';

import {
  resolveTileSize,
  TILE_CAPTION,
  tileAvatarSize,
  tileLabel,
  type ParticipantMarks,
} from './tileLook';
import { BottomMarks, TopBadges } from './TileMarks';
import { createTouchSorter, type Touches } from './touches';

export interface CallParticipantTileProps extends ParticipantMarks, Touches {
  avatarUri?: string | null;
  /** The live picture, which fills the tile. */
  video?: ReactNode;
  width: number;
  height: number;
  /** How much further the marks keep from the upper and the lower edge. */
  contentInset?: { top: number; bottom: number };
  style?: StyleProp<ViewStyle>;
  onFocus?: PressableProps['onFocus'];
}

/** One participant of a call: the live picture, or the avatar, and what there is to know about them. */
export function CallParticipantTile(props: CallParticipantTileProps) {
  const { name, avatarUri, video, state = 'live', width, height, contentInset = NONE } = props;
  const size = resolveTileSize(width);
  const caption = TILE_CAPTION[state];
  return (
    <Body {...props}>
      <Face isBehindPicture={!!video && !caption}>
        <Avatar uri={avatarUri} name={name} size={tileAvatarSize(height, size)} onAccent />
        {/* The caption begins in the middle of the tile, right below the avatar. */}
        {caption && <View style={{ height: height / 2 }} />}
      </Face>
      {video && !caption && <View style={styles.fill}>{video}</View>}
      {caption && (
        <View style={[styles.caption, { top: height / 2 }]}>
          <Text
            variant="caption"
            color="onMedia"
            numberOfLines={1}
            // A thumbnail doesn't grow with the user's text size.
            allowFontScaling={size !== 'strip'}
            style={[styles.captionText, size === 'strip' && styles.smallText]}
          >
            {caption}
          </Text>
        </View>
      )}
      {/* A thumbnail has no room for both. */}
      {(size !== 'strip' || !caption) && (
        <BottomMarks {...props} size={size} inset={contentInset.bottom} />
      )}
      {size !== 'strip' && <TopBadges {...props} size={size} inset={contentInset.top} />}
      {props.speaking && <View style={styles.ring} />}
    </Body>
  );
}

const NONE = { top: 0, bottom: 0 };

/** A picture mostly starts at once, and a face before it would only flash. */
const PATIENCE_MS = 400;

interface FaceProps {
  /** Which may take a while to arrive. */
  isBehindPicture: boolean;
  children: ReactNode;
}

function Face({ isBehindPicture, children }: FaceProps) {
  const isLate = useHasPassed(PATIENCE_MS);
  if (isBehindPicture && !isLate) return null;
  return <View style={[styles.fill, styles.centred]}>{children}</View>;
}

/** Takes touches only if somebody wants to hear of them. */
function Body({ children, ...props }: CallParticipantTileProps & { children: ReactNode }) {
  const { width, height, style, onPress, onDoublePress, onLongPress } = props;
  const [touches] = useState(createTouchSorter);
  useEffect(() => touches.forget, [touches]);
  const box = { accessible: true, role: 'img', 'aria-label': tileLabel(props) } as const;
  const look = [styles.tile, { width, height }, style];
  if (!onPress && !onDoublePress && !onLongPress) {
    return (
      <View {...box} style={look}>
        {children}
      </View>
    );
  }
  return (
    <Pressable
      {...box}
      onFocus={props.onFocus}
      onPressIn={touches.down}
      onPress={() => touches.up({ onPress, onDoublePress, onLongPress })}
      style={look}
    >
      {children}
    </Pressable>
  );
}

const { color, radius, space } = theme;

const styles = StyleSheet.create({
  tile: { borderRadius: radius.md, overflow: 'hidden', backgroundColor: color.callTile },
  fill: StyleSheet.absoluteFill,
  centred: { alignItems: 'center', justifyContent: 'center' },
  caption: {
    position: 'absolute',
    left: 0,
    right: 0,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  captionText: {
    paddingHorizontal: space.sm,
    paddingVertical: 2,
    borderRadius: radius.full,
    overflow: 'hidden',
    backgroundColor: color.scrimControl,
  },
  smallText: { fontSize: 10, paddingHorizontal: space.xs },
  ring: {
    ...StyleSheet.absoluteFill,
    borderWidth: 2,
    borderColor: color.callSpeaking,
    borderRadius: radius.md,
    pointerEvents: 'none',
  },
});
