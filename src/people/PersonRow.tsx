import { StyleSheet } from 'react-native';

import { Avatar } from '@/ui/controls';
import { PICTURE, PictureRow, type PictureRowProps } from '@/ui/controls/PictureRow';
import { Text } from '@/ui/text';
import type { ThemeColorName } from '@/ui/theme';

interface PersonRowProps extends Pick<PictureRowProps, 'onPress' | 'disabled' | 'divided'> {
  photo?: string | null;
  /** Gives the initials where there is no photo. */
  name: string;
  /** Where the row calls them otherwise. */
  title?: string;
  /** What they are here. */
  role?: string;
  roleColor?: ThemeColorName;
}

/** Somebody who belongs to a group or channel, in a row of a card. */
export function PersonRow(props: PersonRowProps) {
  const { photo, name, title = name, role, roleColor = 'textMuted', ...row } = props;
  return (
    <PictureRow picture={<Avatar uri={photo} name={name} size={PICTURE} />} {...row}>
      <Text numberOfLines={1} style={styles.title}>
        {title}
      </Text>
      {role && (
        <Text variant="caption" color={roleColor}>
          {role}
        </Text>
      )}
    </PictureRow>
  );
}

const styles = StyleSheet.create({ title: { flex: 1 } });
