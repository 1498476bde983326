import { useLocalSearchParams } from 'expo-router';

import { textsIn } from './routeParams';

export const useParams = () => textsIn(useLocalSearchParams());
