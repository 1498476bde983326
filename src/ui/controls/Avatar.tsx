/*
 * Shows a round picture for a person or a chat, and falls back to an icon or initials when there
 * is no usable address. Avatar makes that choice, and Photo handles the loading and its failure. A
 * failed photo doesn't turn into initials: MissingPicture takes its place until it reports a
 * reconnection. Styles that depend on the size are shared by all avatars through a cache in the
 * module.
 */
import { useState } from 'react';
import { StyleSheet, type ImageStyle, type StyleProp } from 'react-native';

import { captureImageError } from '@/lib/clientLog';
import { Picture } from '@/platform/Picture';
import { PlainView } from '@/platform/PlainView';
import { Text as PlatformText } from '@/platform/Text';

import { normalizeImageUri } from '../format/imageUri';
import { initialsOf } from '../format/shortTexts';
import { useThemedStyles, type ThemeTokens } from '../theme';
import { Icon, type IconName } from './Icon';
import { MissingPicture } from './MissingPicture';

export interface AvatarProps {
  uri?: string | null;
  name?: string | null;
  size?: number;
  /** For an avatar on an accent-coloured ground. */
  onAccent?: boolean;
  /**
   * Used only when there is no address, and then preferred to the initials.
   */
  fallbackIcon?: IconName;
}

export function Avatar({ uri, name, size = 50, onAccent = false, fallbackIcon }: AvatarProps) {
  const styles = useThemedStyles(createStyles);
  const { circle, letters } = sizesOf(size);
  const address = normalizeImageUri(uri);
  // The key remounts Photo when the address changes. Otherwise a failure remembered for the old
  // address would keep the new picture from being tried.
  if (address) return <Photo key={address} address={address} style={[circle, styles.photo]} />;
  return (
    <PlainView
      aria-hidden
      style={[styles.fallback, circle, onAccent ? styles.discOnAccent : styles.disc]}
    >
      {fallbackIcon ? (
        <Icon name={fallbackIcon} size={size / 2} color={onAccent ? 'onAccent' : 'accent'} />
      ) : (
        <PlatformText
          allowFontScaling={false}
          numberOfLines={1}
          style={[letters, onAccent ? styles.lettersOnAccent : styles.letters]}
        >
          {initialsOf(name)}
        </PlatformText>
      )}
    </PlainView>
  );
}

interface PhotoProps {
  address: string;
  style: StyleProp<ImageStyle>;
}

/** An empty disc when it can't be loaded, until the next connection. */
function Photo({ address, style }: PhotoProps) {
  // Setting this back to false mounts a new Picture, and with it comes another attempt at the same
  // address. Another failure logs again and returns to the empty disc.
  const [isMissing, setMissing] = useState(false);
  if (isMissing) return <MissingPicture style={style} onReconnect={() => setMissing(false)} />;
  const onError = (reason: unknown) => {
    captureImageError('avatar', address, reason);
    setMissing(true);
  };
  return <Picture uri={address} onError={onError} style={style} />;
}

/**
 * Everything follows from the size: 50 gives a radius of 25, which makes the circle, and letters
 * of 20. Colours stay out of here, because these styles outlive a change of theme.
 */
const createSizes = (size: number) =>
  StyleSheet.create({
    circle: { width: size, height: size, borderRadius: size / 2 },
    letters: { fontSize: size * 0.4, includeFontPadding: false },
  });

/**
 * Entries are never removed, so sizes should come from a small fixed set and not from, say, an
 * animated value.
 */
const sizes = new Map<number, ReturnType<typeof createSizes>>();

/** There are few, and hundreds of avatars. */
const sizesOf = (size: number) => {
  // The first avatar of a size creates its styles; later ones get the same objects.
  let known = sizes.get(size);
  if (!known) sizes.set(size, (known = createSizes(size)));
  return known;
};

const createStyles = ({ color, font }: ThemeTokens) =>
  StyleSheet.create({
    photo: { backgroundColor: color.border },
    // Two emoji are wider than the circle.
    fallback: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
    disc: { backgroundColor: color.accentSoft },
    discOnAccent: { backgroundColor: color.onAccentSoft },
    letters: { color: color.accent, fontWeight: font.weight.bold },
    lettersOnAccent: { color: color.onAccent, fontWeight: font.weight.bold },
  });
