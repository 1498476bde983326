import { warnBg } from '@/lib/warnBg';

import { toMessage } from '../markup/toMessage';
import type { ChatText } from '../text/useChatText';
import type { ComposerSend, ComposerSendOptions } from '../types';
import { sendState, type SendFacts } from './rules';

const isSent = async (answer: Promise<boolean>) => {
  try {
    return await answer;
  } catch (error) {
    warnBg('composer.deferredSend', error);
    return false;
  }
};

/** Hands what is written to the host, which decides what a send means. */
export const useSend =
  (chatText: ChatText, facts: SendFacts, onSend: ComposerSend) =>
  (options?: ComposerSendOptions) => {
    const composed = chatText.editor.get();
    if (!sendState(composed.text, facts).isAllowed) return;
    chatText.tellNow();
    const { text, mentions, entities } = toMessage(composed);
    const answer = onSend(text, mentions, entities, options);
    if (answer) void isSent(answer).then(chatText.setAside());
    else chatText.clear(true);
  };
