import { createSlice, isAnyOf, type PayloadAction } from '@reduxjs/toolkit';

import { keyMap } from '@/store/keyMap';

import { mergeUsers, type UserMap } from './mergeUsers';
import type { User } from './types';

interface UsersState {
  /** Everyone the client has met. */
  entities: UserMap;
}

const initialState: UsersState = { entities: keyMap() };

const slice = createSlice({
  name: 'users',
  initialState,
  reducers: {
    upsertMany(state, { payload }: PayloadAction<unknown>) {
      state.entities = mergeUsers(state.entities, payload);
    },

    upsertOne(state, { payload }: PayloadAction<User>) {
      state.entities = mergeUsers(state.entities, [payload]);
    },
  },
});

export const usersActions = slice.actions;
export const isUserFact = isAnyOf(usersActions.upsertMany, usersActions.upsertOne);
export const usersReducer = slice.reducer;
