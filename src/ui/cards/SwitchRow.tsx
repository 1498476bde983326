/*
 * Combines a TileRow with a drawn Toggle so that the whole row acts as one switch. The row carries
 * the role, the state and the press, while the Toggle only mirrors `value`.
 */
import { ActivityIndicator } from 'react-native';

import { useTheme } from '../theme';
import { TileRow, type TileRowProps } from './TileRow';
import { Toggle } from './Toggle';

interface SwitchRowProps extends Pick<TileRowProps, 'icon' | 'label' | 'divided'> {
  value: boolean;
  /**
   * Gets the opposite of the current `value`. Nothing is stored here, so the thumb moves once the
   * caller passes the new value back.
   */
  onChange: (value: boolean) => void;
  /** The change is under way: presses do nothing. */
  busy?: boolean;
  disabled?: boolean;
}

export function SwitchRow(props: SwitchRowProps) {
  const { value, onChange, busy = false, disabled = false, ...row } = props;
  const { color } = useTheme();
  return (
    <TileRow
      {...row}
      role="switch"
      aria-checked={value}
      aria-busy={busy}
      disabled={disabled || busy}
      onPress={() => onChange(!value)}
    >
      {busy && <ActivityIndicator size="small" color={color.textMuted} />}
      <Toggle on={value} />
    </TileRow>
  );
}
