import type { Backend } from '../backend';
import { sendMessage } from './talk';
import { archive, news } from '../content/archive';
import type { PostImport } from '../world/records';

const POST_MS = 500;
const NEWS_MS = 20_000;

const allPosts = [...archive, ...news];

/** Brings over the next post of each import whose turn has come. */
export const copyPosts = (backend: Backend, time = Date.now()) => {
  const { world } = backend;
  for (const { id, import: running } of world.channels.values()) {
    if (!running || running.stopped || running.nextAt > time) continue;
    const post = allPosts[running.imported];
    const chat = world.findChat(running.startedBy, { chatId: id, chatType: 'channel' });
    if (!post || !chat) continue;
    const { text = '', media: attachments } = post;
    sendMessage(backend, chat, { from: running.startedBy, text, attachments });
    passOn(running, time);
  }
};

const passOn = (running: PostImport, time: number) => {
  running.imported += 1;
  const isFollowing = running.imported >= archive.length;
  running.phase = isFollowing ? 'follow' : 'backfill';
  running.nextAt = time + (isFollowing ? NEWS_MS : POST_MS);
};
