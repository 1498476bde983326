/*
 * Listens to the store and turns its changes into calls on the player. After each dispatch it
 * looks at recording and calls, then at the playing address, then at the message of the held clip,
 * comparing the state with what it remembers. What it remembers is updated before the player is
 * called, so a dispatch made inside that call doesn't repeat the step.
 */
import { selectIsInCall } from '@/calls/selectors';
import type { ChatMessages } from '@/messages/chatMessages';
import type { AppStore } from '@/store/types';

import type { createClipPlayer, HeldClip } from './clipPlayer';

type ClipPlayer = Omit<ReturnType<typeof createClipPlayer>, 'videoBackend'>;

const isThere = (chat: ChatMessages | undefined, messageId: number) => {
  const message = chat?.entities.get(messageId);
  return message !== undefined && !message.deletedAt;
};

/** Older messages may be missing only because they weren't loaded again. */
const isWithinLoaded = ({ loaded, hasMore, ids }: ChatMessages, messageId: number) =>
  loaded && (!hasMore || ids.some((id) => id > 0 && id < messageId));

/**
 * The player answers what others do to the store. Each dispatch comes here at once, the player's own ones
 * included, so every step reads the state anew.
 */
export const followStore = (player: ClipPlayer, store: AppStore) => {
  let { recording, playingUri } = store.getState().audioPlayback;
  /** When last looked at. */
  let held: HeldClip | null = null;
  let chat: ChatMessages | undefined;
  let wasFound = false;

  const followRecording = () => {
    const state = store.getState();
    if (selectIsInCall(state)) player.stayPaused();
    if (state.audioPlayback.recording === recording) return;
    recording = !recording;
    if (recording) player.pauseForRecording();
    else player.resumeAfterRecording();
  };

  const followSlot = () => {
    const now = store.getState().audioPlayback.playingUri;
    if (now === playingUri) return;
    playingUri = now;
    player.yieldTo(now);
  };

  const followMessage = () => {
    const current = player.getHeld();
    if (!current) return;
    const { messages, audioPlayback } = store.getState();
    if (!audioPlayback.nowPlaying) return player.stopClip();
    const { chatKey, clientId } = current.clip;
    const now = chatKey && messages.byChat.get(chatKey);
    // A clip without a chat has no message to follow. The same clip with the same chat object has
    // no news.
    if (!chatKey || (current === held && now === chat)) return;
    // For a newly held clip, the remembered chat may be another one and proves nothing.
    const before = current === held ? chat : undefined;
    if (current !== held) wasFound = false;
    held = current;
    chat = now;

    // A message being sent has no positive id yet, so its `clientId` links it to the sent one:
    // held as -1, it becomes 5 once id 5 carries the same `clientId`.
    const sentId =
      clientId && now?.ids.find((id) => id > 0 && now.entities.get(id)!.clientId === clientId);
    if (sentId && sentId !== current.clip.messageId) player.takeMessageId(sentId);
    const { messageId = 0 } = current.clip;
    if (messageId <= 0) return;
    if (isThere(now, messageId)) {
      wasFound = true;
      return;
    }
    // Being absent isn't enough. With `hasMore`, ids 3 and 9 prove that message 5 is gone, while 7
    // and 9 may only mean that it isn't loaded.
    const hasVanished = now?.loaded && before?.loaded && isThere(before, messageId);
    if (wasFound && (!now || hasVanished || isWithinLoaded(now, messageId))) player.stopClip();
  };

  return store.subscribe(() => {
    followRecording();
    followSlot();
    followMessage();
  });
};
