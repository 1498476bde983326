/*
 * Lays out a pressable card row with a main text, a smaller detail below it and an optional
 * chevron at the end. The texts share one flexible column, which pushes the chevron to the edge.
 * Whether the row has a picture decides how both texts look.
 */
import { StyleSheet, View } from 'react-native';

import { Icon } from '../controls/Icon';
import { Text } from '../text';
import { CardRow, type CardRowProps } from './CardRow';

interface CardLineProps extends Pick<
  CardRowProps,
  'picture' | 'accessibilityLabel' | 'divided' | 'onPress'
> {
  text?: string;
  /** Smaller, below. */
  detail?: string;
  /** It opens something. */
  leads?: boolean;
}

/** A line of a card that can be pressed. */
export function CardLine({ text, detail, leads, ...row }: CardLineProps) {
  // Read without being taken out of `row`, since CardRow still has to draw it. With a picture the
  // text is a semibold title on one line; without one it is an accent-coloured label that may
  // wrap.
  const { picture } = row;
  return (
    <CardRow role="button" {...row}>
      <View style={styles.texts}>
        {!!text && (
          <Text
            color={picture ? 'ink' : 'accent'}
            weight={picture ? 'semibold' : 'regular'}
            numberOfLines={picture ? 1 : undefined}
          >
            {text}
          </Text>
        )}
        {!!detail && (
          <Text variant="preview" muted numberOfLines={text && !picture ? 2 : 1}>
            {detail}
          </Text>
        )}
      </View>
      {leads && <Icon name="chevron-right" size={18} color="textMuted" />}
    </CardRow>
  );
}

const styles = StyleSheet.create({ texts: { flex: 1, gap: 2 } });
