import type { Backend } from '../backend';
import { sendMessage } from './talk';
import { archive } from '../content/archive';
import type { PostImport } from '../world/records';

const POST_MS = 500;

/** Brings over the next post of each import whose turn has come. */
export const copyPosts = (backend: Backend, time = Date.now()) => {
  const { world } = backend;
  for (const { id, import: running } of world.channels.values()) {
    if (!running || running.stopped || running.phase === 'follow' || running.nextAt > time)
      continue;
    const chat = world.findChat(running.startedBy, { chatId: id, chatType: 'channel' });
    if (chat) sendMessage(backend, chat, { from: running.startedBy, text: nextPost(running) });
    running.nextAt = time + POST_MS;
  }
};

const nextPost = (running: PostImport) => {
  const text = archive[running.imported];
  running.imported += 1;
  if (running.imported === archive.length) running.phase = 'follow';
  return text;
};
