/*
 * Turns three server events about channels into store actions. Each entry pairs readers for the
 * event's fields with a handler that dispatches what was read. A pin or a comment count goes to
 * the channels slice alone, while an edit also goes to the chats slice.
 */
import { chatsActions } from '@/chats/slice';
import { asCount, asFlag, asId, asRecord, asText, orNull } from '@/lib/readers';
import { type EventHandlers, on, onlyWith } from '@/store/onEvent';

import { channelsActions } from './slice';

const asIdentity = asRecord({
  id: asId,
  title: asText,
  description: asText,
  avatar: asText,
  commentsAllowed: asFlag,
});

export const channelEvents: EventHandlers = {
  editChannelHappened: onlyWith({ channel: asIdentity }, ({ channel }, { dispatch }) => {
    const { id, title, description, avatar } = channel;
    // This slice gets four of the five fields; commentsAllowed goes only to the channels slice
    // below.
    dispatch(chatsActions.patchChannel({ id, title, description, avatar }));
    dispatch(channelsActions.patchChannelIdentity(channel));
  }),
  channelSticky: on({ channelId: asId, stickyPostId: orNull(asId) }, (pinned, { dispatch }) =>
    dispatch(channelsActions.setSticky(pinned)),
  ),
  channelCommentCount: on({ postId: asId, commentCount: asCount }, (count, { dispatch }) =>
    dispatch(channelsActions.setCommentCount(count)),
  ),
};
