/*
 * Keeps who is online and when each user was last seen, in two maps that one action updates
 * together for a whole batch. Later updates in a batch win over earlier ones.
 */
import { createSlice, type PayloadAction } from '@reduxjs/toolkit';

import { keyMap, type KeyMap } from './keyMap';

export interface PresenceUpdate {
  userId: number;
  online: boolean;
  /** Unix seconds. */
  lastSeen?: number | null;
}

/** By user id, also of people whose records haven't arrived yet. */
interface PresenceState {
  online: KeyMap<number, boolean>;
  lastSeen: KeyMap<number, number>;
}

const initialState: PresenceState = { online: keyMap(), lastSeen: keyMap() };

const slice = createSlice({
  name: 'presence',
  initialState,
  reducers: {
    setManyOnline(state, { payload }: PayloadAction<PresenceUpdate[]>) {
      let { online, lastSeen } = state;
      for (const update of payload) {
        online = online.set(update.userId, update.online);
        // Null and a missing field both mean that no time was told, so the known one stays. A 0
        // would be stored.
        if (update.lastSeen != null) lastSeen = lastSeen.set(update.userId, update.lastSeen);
      }
      state.online = online;
      state.lastSeen = lastSeen;
    },
  },
});

export const presenceActions = slice.actions;
export const presenceReducer = slice.reducer;
