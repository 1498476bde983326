import type { ChatRef } from '@/store/chatKey';
import { atLogout } from '@/store/sameSession';

/** What the user has deleted and the server may still have, by message id. */
export const doomed = new Map<number, ChatRef>();
atLogout('deletions', () => doomed.clear());
