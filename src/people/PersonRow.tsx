import { StyleSheet, View } from 'react-native';

import { PICTURE, PictureRow, type PictureRowProps } from '@/ui/cards';
import { Avatar } from '@/ui/controls';
import { Text } from '@/ui/text';
import { theme, type ThemeColorName } from '@/ui/theme';

interface PersonRowProps extends Pick<PictureRowProps, 'onPress' | 'disabled' | 'divided'> {
  photo?: string | null;
  /** Gives the initials where there is no photo. */
  name: string;
  /** Where the row calls them otherwise. */
  title?: string;
  isOwn?: boolean;
  /** What they are here. */
  role?: string;
  roleColor?: ThemeColorName;
}

/** Somebody who belongs to a group or channel, in a row of a card. */
export function PersonRow(props: PersonRowProps) {
  const { photo, name, title = name, isOwn, role, roleColor = 'textMuted', ...row } = props;
  return (
    <PictureRow picture={<Avatar uri={photo} name={name} size={PICTURE} />} {...row}>
      <View style={styles.texts}>
        <View style={styles.names}>
          <Text numberOfLines={1} style={styles.title}>
            {title}
          </Text>
          {isOwn && <Text> (вы)</Text>}
        </View>
        {role && (
          <Text variant="caption" color={roleColor}>
            {role}
          </Text>
        )}
      </View>
    </PictureRow>
  );
}

const styles = StyleSheet.create({
  // Beside a long name, or a large one, there is no room for the role: it goes beneath.
  texts: {
    flex: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: theme.space.md,
  },
  names: { flexGrow: 1, flexShrink: 1, flexDirection: 'row' },
  title: { flexShrink: 1 },
});
