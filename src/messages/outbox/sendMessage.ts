import { uploadsToPendingAttachments } from '@/media/uploads/outgoing';
import { selectChatUploads } from '@/media/uploads/selectors';
import { uploadsActions } from '@/media/uploads/slice';
import type { UploadItem } from '@/media/uploads/types';
import { randomUuid } from '@/platform/randomUuid';
import { chatKey, type ChatKey, type ChatType } from '@/store/chatKey';
import type { AppThunk, RootState } from '@/store/types';

import { messageParts } from '../messageParts';
import { placeAfter } from '../order';
import { messagesActions } from '../slice';
import { trimMessage } from '../splitMessage';
import type {
  Attachment,
  ForwardAttachment,
  Mention,
  Message,
  PostAttachment,
  TextEntity,
} from '../types';
import { addEntry, trySend } from './outbox';
import { chatTarget, type OutgoingMessage } from './payload';
import { unsentRecord } from './unsent';

export interface SendOptions {
  replyTo?: number;
  mentions?: Mention[];
  entities?: TextEntity[];
  /** The attachments show the forwarded messages until the server's copy comes. */
  forward?: { ids: number[]; attachments: ForwardAttachment[] };
  post?: { postId: number; attachment: PostAttachment };
  /** Leaves the media that are staged in the composer there, as a shared post always does. */
  noDraft?: boolean;
  noPreview?: boolean;
  silent?: boolean;
}

interface NewMessage extends OutgoingMessage {
  uploads: UploadItem[];
  /** Shown after its own media. */
  extras?: Attachment[];
  /** The message before it of the same send. */
  afterLocalId?: string;
}

/** Falls for the life of the process, so that no two pending messages ever share an id. */
let nextTempId = -Date.now();

/** Those of an earlier run may come back, and its clock may have been ahead. */
export const goOnBelow = (tempId: number) => {
  nextTempId = Math.min(nextTempId, tempId - 1);
};

const lastIn = (key: ChatKey, { messages, chats }: RootState) => {
  const chat = messages.byChat.get(key);
  return chat?.entities.get(chat.ids.at(-1) ?? 0) ?? chats.previews.get(key);
};

/** Shows the message as pending and lines it up to be sent. */
const queue =
  ({ uploads, extras = [], ...outgoing }: NewMessage): AppThunk =>
  (dispatch, getState) => {
    const { chatId, chatType, localId, text, replyTo, mentions, entities, noPreview } = outgoing;
    const key = chatKey(chatId, chatType);
    const tempId = nextTempId--;
    const attachments = [...uploadsToPendingAttachments(uploads), ...extras];
    const message: Message = {
      ...chatTarget(chatId, chatType),
      id: tempId,
      clientId: localId,
      from: getState().auth.userId ?? 0,
      ...placeAfter(lastIn(key, getState()), Math.floor(Date.now() / 1000)),
      text,
      replyTo,
      mentions,
      entities,
      noPreview,
      attachments: attachments.length ? attachments : undefined,
      pending: true,
      waitsFor: 'turn',
    };
    dispatch(messagesActions.optimisticAdd({ chatKey: key, message }));
    const clientKeys = uploads.map(({ clientKey }) => clientKey);
    dispatch(uploadsActions.commitToMessage({ chatKey: key, clientKeys, localId }));
    const record = unsentRecord(message.from!, { ...outgoing, message });
    const entry = { ...outgoing, chatKey: key, tempId, mediaKeys: clientKeys };
    dispatch(addEntry({ ...entry, record, attempts: 0 }));
  };

/**
 * Shows a message at once and sends it as soon as it can go, with the media staged in the chat. A long
 * text or many media become several messages. Settles after the first attempt, whatever came of it.
 */
export const sendMessage =
  (
    chatId: number,
    chatType: ChatType,
    text: string,
    options: SendOptions = {},
  ): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const { mentions, entities, forward, post, replyTo, noPreview, silent, noDraft } = options;
    const key = chatKey(chatId, chatType);
    const whole = trimMessage({ text, mentions, entities });
    const staged = noDraft || post ? [] : selectChatUploads(key)(getState());
    if (!whole.text && !staged.length && !forward?.ids.length && !post) return;

    const extras = [...(forward?.attachments ?? []), ...(post ? [post.attachment] : [])];
    const onlyFirst = { replyTo, noPreview, forward: forward?.ids, postId: post?.postId, extras };
    const [first, ...rest] = messageParts(chatType, whole, staged);
    let afterLocalId: string | undefined;
    for (const part of [{ ...first, ...onlyFirst }, ...rest]) {
      const localId = randomUuid();
      const message = { ...part, chatId, chatType, localId, afterLocalId, silent };
      dispatch(queue(message));
      afterLocalId = localId;
    }
    await dispatch(trySend(key));
  };
