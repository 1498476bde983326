import type { Mention } from '@/messages/types';
import { chatKey, type ChatRef } from '@/store/chatKey';

import { clock } from '../clock';
import { mediaKinds } from './attachments';
import type { Call } from './calls';
import { Devices } from './devices';
import type {
  Bot,
  Channel,
  Chat,
  Group,
  Invitation,
  InvitationMode,
  MessageEdit,
  NewMessage,
  Person,
  PushDevice,
  StoredMessage,
  Wall,
} from './records';
import { ScheduledMessages } from './scheduled';
import { ShareCodes } from './sharing';
import { encodeText, mentionedHandles } from './text';

const ORDER_STEP = 1e-6;

/** New ids are at least the seconds since then: a restart never repeats one that a page still stores. */
const IDS_BEGIN = Date.UTC(2025, 0) / 1000;

export const now = () => Math.floor(clock.now() / 1000);

/** Everything that the server knows, in memory. It tells nobody; that is the work of `live/`. */
export class World {
  readonly people = new Map<number, Person>();
  readonly groups = new Map<number, Group>();
  readonly channels = new Map<number, Channel>();
  readonly bots = new Map<number, Bot>();
  readonly messages = new Map<number, StoredMessage>();
  /** What each device's own id for a message became, so that a repeated send is recognised. */
  readonly sent = new Map<string, Pick<StoredMessage, 'id' | 'order'>>();
  readonly walls = new Map<number, Wall>();
  readonly scheduled = new ScheduledMessages();
  readonly calls = new Map<string, Call>();
  readonly shareCodes = new ShareCodes();
  readonly invitations = new Map<string, Invitation>();
  /** By installation. */
  readonly pushDevices = new Map<string, PushDevice>();
  readonly devices = new Devices();
  invitationMode: InvitationMode = 'off';

  private readonly chats = new Map<string, Chat>();
  private readonly chatsByMember = new Map<number, Set<Chat>>();
  private lastId = 0;
  private lastOrder = 0;

  hasAccount(userId: number) {
    return this.people.get(userId)?.deleted === false;
  }

  personByPhone(phone: string) {
    for (const person of this.people.values()) if (person.phone === phone) return person;
  }

  groupByInvitation(code: string) {
    for (const group of this.groups.values()) if (group.invitation === code) return group;
  }

  chatsOf(userId: number): Iterable<Chat> {
    return this.chatsByMember.get(userId) ?? [];
  }

  findChat(viewer: number, ref: ChatRef) {
    return this.chats.get(conversationKey(viewer, ref));
  }

  /** Begins a one-to-one or bot chat or a comment thread that nobody has written to yet. */
  openChat(viewer: number, ref: ChatRef): Chat | undefined {
    const known = this.findChat(viewer, ref);
    if (known) return known;
    const { chatId, chatType } = ref;
    if (chatType === 'user' && this.hasAccount(chatId)) {
      return this.addChat(viewer, ref, [viewer, chatId]);
    }
    if (chatType === 'bot' && this.bots.has(chatId)) return this.addChat(viewer, ref, [viewer]);
    if (chatType === 'external-resource' && this.messages.get(chatId)?.chat.type === 'channel') {
      return this.addChat(viewer, ref, []);
    }
  }

  openWall(owner: number): Wall {
    const known = this.walls.get(owner);
    if (known) return known;
    const wall: Wall = {
      chat: this.addChat(owner, { chatId: this.newId(), chatType: 'channel' }, []),
      audiences: new Map(),
      seenBy: new Map(),
      followers: new Set(),
      hiddenFrom: new Set(),
    };
    this.walls.set(owner, wall);
    return wall;
  }

  addChat(viewer: number, ref: ChatRef, members: Iterable<number>): Chat {
    const chat: Chat = {
      key: conversationKey(viewer, ref),
      type: ref.chatType,
      id: ref.chatType === 'user' ? 0 : ref.chatId,
      members: new Set(),
      messages: [],
      removed: [],
      newestOrder: now(),
      readUpTo: new Map(),
      deletedUpTo: new Map(),
      hiddenFrom: new Map(),
      sticky: [],
      blockedBy: new Set(),
    };
    this.chats.set(chat.key, chat);
    for (const member of members) this.join(chat, member);
    return chat;
  }

  /** Whoever joins has read what was written before. */
  join(chat: Chat, userId: number) {
    if (chat.members.has(userId)) return;
    chat.members.add(userId);
    chat.readUpTo.set(userId, chat.messages.at(-1)?.id ?? 0);
    const chats = this.chatsByMember.get(userId);
    if (chats) chats.add(chat);
    else this.chatsByMember.set(userId, new Set([chat]));
  }

  leave(chat: Chat, userId: number) {
    chat.members.delete(userId);
    this.chatsByMember.get(userId)?.delete(chat);
  }

  removeChat(chat: Chat) {
    for (const member of [...chat.members]) this.leave(chat, member);
    for (const { id } of chat.messages) this.forget(id);
    this.chats.delete(chat.key);
  }

  write(chat: Chat, content: NewMessage): StoredMessage {
    const { from, text, date = now(), id = this.newId(), forward } = content;
    // Rises with every message, and stays on the scale of the chat list's Unix seconds.
    const order = Math.max(date, this.lastOrder + ORDER_STEP);
    const message: StoredMessage = {
      id,
      from,
      ...addressee(chat, from),
      date,
      order,
      text: encodeText(text),
      entities: content.entities,
      mentions: content.mentions,
      attachments: content.attachments,
      media: mediaKinds(content.attachments),
      forward: forward?.length ? forward : undefined,
      postId: content.postId,
      replyTo: content.replyTo,
      noPreview: content.noPreview,
      updatedAt: content.updatedAt,
      inlineKeyboard: content.inlineKeyboard,
      chat,
      mentioned: this.mentionedIn(chat, text, content.mentions),
      reactionsGiven: [],
    };
    this.lastId = Math.max(this.lastId, id);
    this.lastOrder = order;
    chat.messages.push(message);
    chat.newestOrder = order;
    this.messages.set(id, message);
    return message;
  }

  /** An edit knows no formatting: it goes with the old text. */
  edit(message: StoredMessage, edit: MessageEdit) {
    const { text, mentions, attachments = message.attachments } = edit;
    Object.assign(message, {
      text: encodeText(text),
      mentions,
      entities: undefined,
      mentioned: this.mentionedIn(message.chat, text, mentions),
      attachments,
      media: mediaKinds(attachments),
      noPreview: edit.noPreview ?? message.noPreview,
      inlineKeyboard: edit.inlineKeyboard ?? message.inlineKeyboard,
      updatedAt: now(),
    });
  }

  remove(message: StoredMessage) {
    const { messages } = message.chat;
    messages.splice(messages.indexOf(message), 1);
    message.chat.removed.push(message);
    this.forget(message.id);
  }

  /** Comments go with their post. */
  private forget(messageId: number) {
    this.messages.delete(messageId);
    const thread = this.findChat(0, { chatId: messageId, chatType: 'external-resource' });
    if (thread) this.removeChat(thread);
  }

  private mentionedIn(chat: Chat, text: string, mentions: Mention[] = []) {
    const handles = mentionedHandles(text);
    if (!handles.size && !mentions.length) return [];
    return [...chat.members].filter(
      (member) =>
        mentions.some(({ userId }) => userId === member) ||
        handles.has(this.people.get(member)?.handle ?? ''),
    );
  }

  beginIdsAt(id: number) {
    this.lastId = id;
  }

  /** For messages, groups, channels and bots alike. */
  newId() {
    this.lastId = Math.max(this.lastId + 1, now() - IDS_BEGIN);
    return this.lastId;
  }
}

/** The chat's id as this member's client knows it: in a one-to-one chat, the other person. */
export const refFor = (chat: Chat, viewer: number): ChatRef => {
  if (chat.type !== 'user') return { chatId: chat.id, chatType: chat.type };
  const other = [...chat.members].find((member) => member !== viewer);
  return { chatId: other ?? viewer, chatType: 'user' };
};

export const clientKey = (chat: Chat, viewer: number) => {
  const { chatId, chatType } = refFor(chat, viewer);
  return chatKey(chatId, chatType);
};

/** The same for everybody in the conversation. */
export const conversationKey = (viewer: number, { chatId, chatType }: ChatRef) => {
  if (chatType === 'user') return `user:${Math.min(viewer, chatId)}:${Math.max(viewer, chatId)}`;
  return chatType === 'bot' ? `bot:${chatId}:${viewer}` : `${chatType}:${chatId}`;
};

const addressee = (chat: Chat, from: number) => {
  if (chat.type === 'group') return { toRoom: chat.id };
  if (chat.type === 'channel') return { toChannel: chat.id };
  if (chat.type === 'bot' && from !== chat.id) return { toBot: chat.id };
  if (chat.type === 'external-resource') return {};
  return { to: chat.type === 'bot' ? [...chat.members][0] : refFor(chat, from).chatId };
};
