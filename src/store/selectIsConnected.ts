/*
 * Reduces the root state to one boolean, true only for the status 'connected'.
 */
import type { RootState } from './types';

export const selectIsConnected = ({ connection }: RootState) => connection.status === 'connected';
