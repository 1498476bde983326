import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

export type AuthPhase =
  /** The stored session hasn't been read yet. */
  | 'unknown'
  | 'authenticating'
  | 'loggedOut'
  | 'codeSent'
  /** Signed in, but the server wants an invitation key first. */
  | 'inviteRequired'
  /** Signed in, but the server wants the phone confirmed first. */
  | 'phoneRequired'
  | 'authenticated';

/** How the confirmation code is delivered. */
type CodeMode = 'SMS' | 'CALL';

interface AuthState {
  phase: AuthPhase;
  /** The number that the last code went to: a plus sign and digits. */
  phone: string | null;
  mode: CodeMode;
  jwt: string | null;
  userId: number | null;
  role: string | null;
  handle: string | null;
  freshProfile: boolean;
  /** The user still has to choose a username. */
  needsOnboarding: boolean;
  /** Shown under the inputs of the sign-in screens. */
  error: string | null;
}

const initialState: AuthState = {
  phase: 'unknown',
  phone: null,
  mode: 'SMS',
  jwt: null,
  userId: null,
  role: null,
  handle: null,
  freshProfile: false,
  needsOnboarding: false,
  error: null,
};

export const isLoginPhase = (phase: AuthPhase) => phase === 'loggedOut' || phase === 'codeSent';

const slice = createSlice({
  name: 'auth',
  initialState,
  reducers: {
    setPhase(state, { payload }: PayloadAction<AuthPhase>) {
      state.phase = payload;
    },

    codeRequested(state, { payload }: PayloadAction<{ phone: string; mode: CodeMode }>) {
      state.phone = payload.phone;
      state.mode = payload.mode;
      state.phase = 'codeSent';
      state.error = null;
    },

    setError(state, { payload }: PayloadAction<string | null>) {
      state.error = payload;
    },

    setFreshProfile(state, { payload }: PayloadAction<boolean>) {
      state.freshProfile = payload;
    },

    setNeedsOnboarding(state, { payload }: PayloadAction<boolean>) {
      state.needsOnboarding = payload;
    },

    setHandle(state, { payload }: PayloadAction<string | null>) {
      state.handle = payload;
    },

    tokenReceived(
      state,
      { payload }: PayloadAction<{ jwt: string; userId: number; role?: string | null }>,
    ) {
      state.jwt = payload.jwt;
      state.userId = payload.userId;
      state.role = payload.role ?? null;
      state.phase = 'authenticating';
      state.error = null;
    },

    sessionStarted(state, { payload }: PayloadAction<{ userId: number; role: string | null }>) {
      state.userId = payload.userId;
      state.role = payload.role;
      // Only a request that the server serves again opens the phone gate.
      if (state.phase !== 'phoneRequired') state.phase = 'authenticated';
    },

    tokenExtended(state, { payload }: PayloadAction<string>) {
      state.jwt = payload;
    },

    tokenRestored(state, { payload }: PayloadAction<{ jwt: string; userId: number } | null>) {
      if (!payload) {
        state.phase = 'loggedOut';
        return;
      }
      state.jwt = payload.jwt;
      state.userId = payload.userId;
      state.phase = 'authenticating';
    },

    loggedOut: ({ mode }) => ({ ...initialState, phase: 'loggedOut', mode }),
  },
});

export const authActions = slice.actions;
export const isAccountFact = slice.actions.setHandle.match;
export const authReducer = slice.reducer;
