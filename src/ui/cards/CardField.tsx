import { StyleSheet } from 'react-native';

import { FormField, type FormFieldProps } from '../controls/FormField';
import { theme } from '../theme';

export interface CardFieldProps extends FormFieldProps {
  /** Beside a label the text ends where the row does. */
  align?: 'start' | 'end';
}

/** A text field in a row of a card, which is its frame. */
export const CardField = ({ align = 'end', style, ...props }: CardFieldProps) => (
  <FormField
    {...props}
    style={[styles.field, align === 'end' && styles.end, props.multiline && styles.long, style]}
  />
);

const styles = StyleSheet.create({
  field: {
    minHeight: 44,
    paddingHorizontal: 0,
    borderWidth: 0,
    borderRadius: 0,
    backgroundColor: 'transparent',
    boxShadow: '0 0 0 0 transparent',
  },
  end: { textAlign: 'right' },
  long: {
    minHeight: 88,
    paddingVertical: theme.space.md,
    textAlignVertical: 'top',
  },
});
