import type { ComponentType } from 'react';
import { View } from 'react-native';

import type { PlainViewProps } from './PlainView.types';

/** For rows, of which a list draws many. */
export const PlainView: ComponentType<PlainViewProps> = View;
