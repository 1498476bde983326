/*
 * Reads the auth state for components, which thereby needn't know how login phases are told apart.
 */
import type { RootState } from '@/store/types';

import { isLoginPhase } from './slice';

export const selectAuth = ({ auth }: RootState) => auth;

/** Null before sign-in. */
export const selectMyUserId = ({ auth }: RootState) => auth.userId;

export const selectShowLogin = ({ auth }: RootState) => isLoginPhase(auth.phase);
