/*
 * Builds on TileRow to show a label with an optional muted value and a chevron after it.
 */
import { Icon } from '../controls/Icon';
import { Text } from '../text';
import { TileRow, type TileRowProps } from './TileRow';

interface NavRowProps extends Pick<TileRowProps, 'icon' | 'label' | 'divided'> {
  value?: string;
  /**
   * Required, unlike in TileRow: the chevron promises that a press leads on.
   */
  onPress: () => void;
}

/** A row that leads somewhere. */
export function NavRow({ value, ...row }: NavRowProps) {
  return (
    <TileRow {...row} role="button">
      {value && <Text muted>{value}</Text>}
      <Icon name="chevron-right" size={18} color="textMuted" />
    </TileRow>
  );
}
