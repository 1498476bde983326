import { useState } from 'react';

import { warnBg } from '@/lib/warnBg';

import { remapMentions, trimAdjust } from '../markup/mentions';
import { parseMarkdown } from '../markup/parseMarkdown';
import type { ChatText } from '../text/useChatText';
import type { ComposerSend, ComposerSendOptions } from '../types';
import { sendState, type SendFacts } from './rules';

/** Hands what is written to the host, which decides what a send means. */
export const useSend = (chatText: ChatText, facts: SendFacts, onSend: ComposerSend) => {
  const { editor } = chatText;
  /** The text would go out twice if it were sent again before the answer. */
  const [isWaiting, setIsWaiting] = useState(false);

  const finish = async (answer: Promise<boolean>, sent: string) => {
    setIsWaiting(true);
    try {
      if (await answer) chatText.removeSent(sent);
    } catch (error) {
      warnBg('composer.deferredSend', error);
    }
    setIsWaiting(false);
  };

  const send = (options?: ComposerSendOptions) => {
    const composed = editor.get();
    if (isWaiting || !sendState(composed.text, facts).isAllowed) return;
    chatText.tellNow();
    const trimmed = trimAdjust(composed.mentions, composed.text);
    const { text, entities, map } = parseMarkdown(trimmed.text);
    const mentions = remapMentions(trimmed.mentions, map);
    const answer = onSend(text, mentions, entities.length ? entities : undefined, options);
    if (answer) void finish(answer, composed.text);
    else chatText.clear(true);
  };

  return { send, isWaiting };
};
