import { useRoute } from 'expo-router';

import { textsIn } from './routeParams';

/** The router's own hook decodes once too often, and "100%25" would lose its end. */
export const useParams = () => textsIn(useRoute().params);
