import { warnBg } from '@/lib/warnBg';

import { toMessage } from '../markup/toMessage';
import type { ChatText } from '../text/useChatText';
import type { ComposerSend, ComposerSendOptions } from '../types';
import { sendState, type SendFacts } from './rules';

const sentOf = async (answer: Promise<number>) => {
  try {
    return await answer;
  } catch (error) {
    warnBg('composer.deferredSend', error);
    return 0;
  }
};

/** Hands what is written to the host, which decides what a send means. */
export const useSend = (chatText: ChatText, facts: SendFacts, onSend: ComposerSend) => {
  const handOver = (options?: ComposerSendOptions) => {
    chatText.tellNow();
    const { text, mentions, entities } = toMessage(chatText.editor.get());
    return onSend(text, mentions, entities, options);
  };
  return {
    send(options?: ComposerSendOptions) {
      if (!sendState(chatText.editor.get().text, facts).isAllowed) return;
      const answer = handOver(options);
      if (answer) void sentOf(answer).then(chatText.setAside());
      else chatText.clear(true);
    },

    /** From a window above, which knows whether its media can go. */
    sendAttached() {
      void handOver();
      chatText.clear(false);
    },
  };
};
