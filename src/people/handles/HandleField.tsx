import { useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { AS_TYPED, FormField, type FormFieldProps } from '@/ui/controls/FormField';
import { Text, useTypeScale } from '@/ui/text';
import { theme } from '@/ui/theme';

/** A field for a handle, with the "@" before it that isn't part of the text. */
export function HandleField(props: FormFieldProps) {
  const { body } = useTypeScale();
  const [signWidth, setSignWidth] = useState(body);
  return (
    <View>
      <FormField
        placeholder="username"
        {...AS_TYPED}
        {...props}
        style={{ paddingLeft: theme.space.lg + signWidth + 2 }}
      />
      <View style={styles.sign}>
        <Text muted aria-hidden onLayout={(event) => setSignWidth(event.nativeEvent.layout.width)}>
          @
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  sign: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: theme.space.lg,
    justifyContent: 'center',
    // A press on it goes to the field.
    pointerEvents: 'none',
  },
});
