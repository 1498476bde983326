/*
 * Lays out a call's buttons in one row and moves those that don't fit into an action sheet. The
 * ids are first cut to those with a spec, then `resolveControlRow` splits them by width into row
 * and menu. Both halves read the same spec, so a control does the same wherever it ends up.
 */
import { StyleSheet, View } from 'react-native';

import { useActionSheet, type ActionSheetButton } from '@/ui/sheet';
import { CANCEL } from '@/ui/sheet/buttons';

import {
  CONTROL_GAP,
  CONTROL_ROW_PADDING,
  resolveControlRow,
  type ControlId,
  type ControlSpec,
} from './controls';
import { RoundToggle } from './RoundToggle';

interface CallControlsRowProps {
  ids: readonly ControlId[];
  /** A control without one isn't shown. */
  spec: Partial<Record<ControlId, ControlSpec>>;
  /** What only the menu offers. */
  menuExtras?: readonly ActionSheetButton[];
  /**
   * Of the whole row with its side padding, which `resolveControlRow` takes off itself.
   */
  rowWidth: number;
  onFocus?: () => void;
}

export const menuEntry = ({ label, icon, onPress }: ControlSpec): ActionSheetButton => ({
  text: label,
  icon,
  onPress,
});

/** The buttons of a running call. Those without room are in the menu "Ещё". */
export function CallControlsRow({
  ids,
  spec,
  menuExtras = [],
  rowWidth,
  onFocus,
}: CallControlsRowProps) {
  const showSheet = useActionSheet();
  // Ids without a spec go first, or they would use up room. Extras reserve a place for the menu
  // button even when all controls would fit.
  const { row, menu } = resolveControlRow({
    ids: ids.filter((id) => spec[id]),
    width: rowWidth,
    alwaysShowMenu: menuExtras.length > 0,
  });

  const draw = (id: ControlId) => {
    const control = spec[id];
    return control && <RoundToggle key={id} {...control} onFocus={onFocus} />;
  };
  const openMenu = () => {
    const entries = menu.flatMap((id) => (spec[id] ? menuEntry(spec[id]) : []));
    showSheet('Ещё', undefined, [...entries, ...menuExtras, CANCEL]);
  };

  // The end of the call is held back and drawn last, so the menu button stands before it.
  return (
    <View style={styles.row}>
      {row.filter((id) => id !== 'end').map(draw)}
      {(menu.length > 0 || menuExtras.length > 0) && (
        <RoundToggle icon="more-horizontal" label="Ещё" onPress={openMenu} onFocus={onFocus} />
      )}
      {row.includes('end') && draw('end')}
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    justifyContent: 'center',
    gap: CONTROL_GAP,
    paddingHorizontal: CONTROL_ROW_PADDING,
  },
});
