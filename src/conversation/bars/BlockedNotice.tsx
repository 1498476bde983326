/*
 * Shows a centred reason why writing is impossible, worded by describeChatErrors, with a button
 * beneath it when the user's own block is among the errors.
 */
import { StyleSheet, View } from 'react-native';

import { Button } from '@/ui/controls/Button';
import { useBottomSlotPad } from '@/ui/layout/slotPads';
import { Text } from '@/ui/text';
import { theme } from '@/ui/theme';

import { describeChatErrors } from './describeChatErrors';

interface BlockedNoticeProps {
  errors?: readonly string[];
  /**
   * The button needs both this callback and the code of the user's own block. That code may stand
   * anywhere in the list, even when the text tells of an earlier one.
   */
  onUnblock?: () => void;
}

/** Stands in the composer's place where the user may not write. */
export function BlockedNotice({ errors, onUnblock }: BlockedNoticeProps) {
  const paddingBottom = useBottomSlotPad(theme.space.lg);
  return (
    <View style={[styles.notice, { paddingBottom }]}>
      <Text variant="preview" muted style={styles.text}>
        {describeChatErrors(errors)}
      </Text>
      {onUnblock && errors?.includes('BLOCKED_BY_CURRENT_USER') && (
        <Button kind="text" label="Разблокировать" onPress={onUnblock} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  notice: { alignItems: 'center', paddingTop: theme.space.lg, paddingHorizontal: theme.space.xl },
  text: { textAlign: 'center' },
});
