import { createSlice, isAnyOf, type PayloadAction } from '@reduxjs/toolkit';

import { isEqual } from '@/lib/isEqual';
import type { ChatKey } from '@/store/chatKey';

/** What the server allows the user in a chat. What it hasn't said is missing. */
export interface ChatMemberStatus {
  canSendMessages?: boolean;
  /** Why the user may not write; any code forbids it. */
  errors?: string[];
  canDeleteMessages?: boolean;
  canManageStickyMessages?: boolean;
  isMember?: boolean;
}

type KeySet = Partial<Record<ChatKey, true>>;

interface ChatMemberState {
  byChat: Partial<Record<ChatKey, ChatMemberStatus>>;
  muted: KeySet;
  /** Pinned to the top of the chat list. */
  pinned: KeySet;
}

const initialState: ChatMemberState = { byChat: {}, muted: {}, pinned: {} };

const setOf = (keys: ChatKey[]): KeySet => Object.fromEntries(keys.map((key) => [key, true]));

const mark = (marks: KeySet, key: ChatKey, isOn: boolean) => {
  if (isOn) marks[key] = true;
  else delete marks[key];
};

const mergeStatus = (held: ChatMemberStatus | undefined, status: ChatMemberStatus) => {
  const merged = { ...held, ...status };
  // A plain permission to write ends whatever forbade it before.
  if (status.canSendMessages && !status.errors) delete merged.errors;
  return merged;
};

const slice = createSlice({
  name: 'chatMember',
  initialState,
  reducers: {
    setStatus(
      { byChat },
      { payload }: PayloadAction<{ chatKey: ChatKey; status: ChatMemberStatus }>,
    ) {
      const held = byChat[payload.chatKey];
      const merged = mergeStatus(held, payload.status);
      if (!isEqual(held, merged)) byChat[payload.chatKey] = merged;
    },

    setMutedKeys(state, { payload }: PayloadAction<ChatKey[]>) {
      const muted = setOf(payload);
      if (!isEqual(state.muted, muted)) state.muted = muted;
    },

    setMuted({ muted }, { payload }: PayloadAction<{ chatKey: ChatKey; muted: boolean }>) {
      mark(muted, payload.chatKey, payload.muted);
    },

    setPinnedKeys(state, { payload }: PayloadAction<ChatKey[]>) {
      const pinned = setOf(payload);
      if (!isEqual(state.pinned, pinned)) state.pinned = pinned;
    },

    setPinned({ pinned }, { payload }: PayloadAction<{ chatKey: ChatKey; pinned: boolean }>) {
      mark(pinned, payload.chatKey, payload.pinned);
    },
  },
});

export const chatMemberActions = slice.actions;

export const isMemberFact = isAnyOf(
  chatMemberActions.setStatus,
  chatMemberActions.setMutedKeys,
  chatMemberActions.setPinnedKeys,
  chatMemberActions.setMuted,
  chatMemberActions.setPinned,
);

export const chatMemberReducer = slice.reducer;
