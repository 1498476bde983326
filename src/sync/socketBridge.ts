import { Messenger } from '@/lib/messenger';
import { connectionActions } from '@/store/connectionSlice';
import type { AppStore } from '@/store/types';

/** Ties the socket client to the store for the life of the app. */
export const attachSocketBridge = ({ dispatch }: Pick<AppStore, 'dispatch'>) => {
  Messenger.on('connect', () => dispatch(connectionActions.setStatus('connected')));
  Messenger.on('disconnect', () => dispatch(connectionActions.setStatus('disconnected')));
  Messenger.on('connect_error', () => dispatch(connectionActions.setStatus('error')));
};
