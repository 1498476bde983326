import type { ReactNode } from 'react';

import { asIdText } from '@/lib/readers';
import type { Params } from '@/navigation/routeParams';
import { useParams } from '@/navigation/useParams';

import { lazyScreen } from './lazyScreen';

const UnknownAddress = lazyScreen('UnknownAddress');

/** A screen that shows the thing whose id stands in its address. */
export const idScreen = (draw: (id: number, params: Params) => ReactNode) =>
  function IdScreen() {
    const params = useParams();
    const id = asIdText(params.id);
    return id ? draw(id, params) : <UnknownAddress />;
  };
