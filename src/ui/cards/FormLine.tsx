import { StyleSheet, View } from 'react-native';

import { Text } from '../text';
import { theme } from '../theme';
import { CardField, type CardFieldProps } from './CardField';
import { HeaderButton } from '../controls/HeaderButton';

interface FormLineProps extends CardFieldProps {
  /** Belongs to the text without being part of it. */
  prefix?: string;
  /** There is something to save. */
  onSave?: () => void;
  disabled?: boolean;
}

/** A text field that fills a card, with its own way to save it. */
export function FormLine({ prefix, onSave, disabled = false, ...field }: FormLineProps) {
  return (
    <View style={styles.line}>
      {prefix && (
        <Text muted aria-hidden>
          {prefix}
        </Text>
      )}
      <View style={styles.field}>
        <CardField align="start" editable={!disabled} {...field} />
      </View>
      {onSave && (
        <View style={styles.save}>
          <HeaderButton label="Сохранить" disabled={disabled} onPress={onSave} />
        </View>
      )}
    </View>
  );
}

const { space } = theme;

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 2, paddingHorizontal: space.lg },
  field: { flex: 1 },
  save: { marginStart: space.sm },
});
