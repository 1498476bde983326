/*
 * Builds the world that a server starts with from plain content. People, groups, channels and bots
 * come first, because the conversations written at the end need their chats to exist. Dates in the
 * content are minutes before now, so the world looks equally fresh whenever it is built.
 */
import type { ChannelRole } from '@/channels/types';

import type { Content, ConversationContent, Line } from '../content/types';
import { photoAddress, portraitsOf } from '../media';
import { newBot } from './bots';
import type { Chat, StoredMessage } from './records';
import { now, World } from './world';
import { newPerson } from '../session/accounts';

/** Easy to type; the first person holds them. */
const INVITATION_KEYS = ['AAAA2222', 'BBBB3333', 'CCCC4444', 'DDDD5555', 'EEEE6666'];

const YEARS_HERE = 2;
const YEAR_SECONDS = 365 * 24 * 3600;

export const buildWorld = (content: Content) => {
  const world = new World();
  // Undefined when the content has no people; then no invitations are made below. Otherwise this
  // person is the admin.
  const [first] = content.people;

  for (const facts of content.people) {
    const { id, phone, name, handle, answers = false, seenMinutesAgo, earlierPhotos } = facts;
    const portraits = portraitsOf('person', id);
    // The first word is the first name and the rest the last name: "A B C" gives "A" and "B C",
    // and a single word leaves the last name empty.
    const [firstName, ...lastname] = name.split(' ');
    // Zero minutes means online now and for good, not merely seen a moment ago.
    const staysOnline = seenMinutesAgo === 0;
    const person = newPerson({
      id,
      phone,
      name: firstName,
      lastname: lastname.join(' '),
      handle,
      answers,
      staysOnline,
      online: staysOnline,
      lastSeen: now() - seenMinutesAgo * 60,
      isAdmin: id === first.id,
      joined: now() - YEARS_HERE * YEAR_SECONDS,
      ...portraits,
      photos: photosOf(portraits.avatarLarge, earlierPhotos),
    });
    world.people.set(id, person);
  }
  for (const code of first ? INVITATION_KEYS : []) {
    world.invitations.set(code, { code, owner: first.id });
  }

  for (const { id, name, owner, members, earlierPhotos } of content.groups) {
    // Groups have one address for all sizes.
    const { avatarLarge: avatar } = portraitsOf('group', id);
    const photos = photosOf(avatar, earlierPhotos);
    world.groups.set(id, { id, name, owner, avatar, photos, admins: new Set() });
    world.addChat(owner, { chatId: id, chatType: 'group' }, [owner, ...members]);
  }
  for (const { owner, admins = [], staff = [], subscribers, ...channel } of content.channels) {
    // Later entries replace earlier ones, so somebody listed under both admins and staff ends up
    // as staff.
    const roles = new Map<number, ChannelRole>([[owner, 'owner']]);
    for (const id of admins) roles.set(id, 'admin');
    for (const id of staff) roles.set(id, 'staff');
    const { avatar } = portraitsOf('channel', channel.id);
    const settings = { avatar, commentsAllowed: true, stickyPostId: null };
    world.channels.set(channel.id, { ...channel, ...settings, roles });
    const chat = { chatId: channel.id, chatType: 'channel' } as const;
    world.addChat(owner, chat, [...roles.keys(), ...subscribers]);
  }
  for (const bot of content.bots) {
    world.bots.set(bot.id, newBot({ ...bot, avatar: portraitsOf('bot', bot.id).avatar }));
  }
  writeConversations(world, content.conversations);
  return world;
};

/**
 * The current photo comes first, then the earlier ones in the order given.
 */
const photosOf = (current: string, earlier: string[] = []) => [
  current,
  ...earlier.map((name) => photoAddress({ name, width: 900, height: 1200 })),
];

/**
 * Finds the chat that a conversation is about, opening it from the side of one member. Saved
 * messages are a chat of a person with themselves. It is called twice for each conversation: for
 * writing, then for marking as read.
 */
const chatOf = (world: World, conversation: ConversationContent) => {
  const { kind } = conversation;
  if (kind === 'wall') return world.openWall(conversation.of).chat;
  const chat =
    kind === 'user'
      ? world.openChat(conversation.between[0], { chatId: conversation.between[1], chatType: kind })
      : kind === 'saved'
        ? world.openChat(conversation.of, { chatId: conversation.of, chatType: 'user' })
        : world.openChat(kind === 'bot' ? conversation.with : 0, {
            chatId: conversation.id,
            chatType: kind,
          });
  if (!chat) throw new Error(`A conversation names a ${kind} that does not exist`);
  return chat;
};

/** All lines together in the order of their dates, as they would have been written. */
const writeConversations = (world: World, conversations: ConversationContent[]) => {
  // Taken once, so that all dates are counted from the same moment.
  const started = now();
  const written = new Map<Line, StoredMessage>();
  // The oldest line comes first. Sorting is stable, so lines of the same minute keep the order in
  // which they were given.
  const lines = conversations
    .flatMap((conversation) => {
      const chat = chatOf(world, conversation);
      return conversation.lines.map((line) => ({ line, chat, lines: conversation.lines }));
    })
    .sort((a, b) => b.line.minutesAgo - a.line.minutesAgo);

  lines.forEach(({ line, chat, lines }, index) => {
    const date = started - Math.round(line.minutesAgo * 60);
    // Ids run from 1 across all chats, so a higher id is never an older message. `repliesTo` is a
    // position within the line's own conversation, and the reply is kept only if that line has
    // been written already.
    const message = world.write(chat, {
      id: index + 1,
      date,
      from: line.from,
      text: line.text ?? '',
      entities: line.entities,
      mentions: line.mentions,
      replyTo: line.repliesTo === undefined ? undefined : written.get(lines[line.repliesTo])?.id,
      attachments: line.media,
      updatedAt: line.edited ? date + 60 : undefined,
      inlineKeyboard: line.keyboard,
    });
    for (const { person, reaction } of line.reactions ?? []) {
      message.reactionsGiven.push({ userId: person, reaction, ts: date });
    }
    written.set(line, message);
  });

  // Only after all lines are written, since the read marks are counted back from the end of each
  // chat.
  for (const conversation of conversations) {
    markRead(chatOf(world, conversation), conversation.unread ?? []);
  }
};

const markRead = (chat: Chat, unread: { person: number; lines: number }[]) => {
  const { messages, members, readUpTo } = chat;
  for (const member of members) {
    const left = unread.find(({ person }) => person === member)?.lines ?? 0;
    // With five messages and two unread, at(-3) is the third, and the member has read up to its
    // id. Members who aren't listed have read everything; if no message is left as read, the mark
    // is 0.
    readUpTo.set(member, messages.at(-1 - left)?.id ?? 0);
  }
};
