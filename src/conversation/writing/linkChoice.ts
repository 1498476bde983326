import { createListeners } from '@/lib/listeners';
import type { Message } from '@/messages/types';
import type { ChatKey } from '@/store/chatKey';
import type { RootState } from '@/store/types';

import type { PreviewSwitch } from './previewSwitch';

interface Choice extends Pick<PreviewSwitch, 'turnedOffFor' | 'turnedOnFor'> {
  /** Of the message being edited, as it is written so far. */
  editText: string;
}

const UNTOUCHED = { turnedOffFor: null, turnedOnFor: null };

/** Whether the next send carries a link card. Only the bar that asks for it is drawn again with it. */
export const createLinkChoice = (editText = '') => {
  let choice: Choice = { editText, ...UNTOUCHED };
  const { subscribe, tell } = createListeners();
  const change = (changes: Partial<Choice>) => {
    choice = { ...choice, ...changes };
    tell();
  };
  return {
    get: () => choice,
    subscribe,
    setEditText: (text: string) => change({ editText: text }),
    turnOff: (url: string) => change({ turnedOffFor: url, turnedOnFor: null }),
    turnOn: (url: string) => change({ turnedOnFor: url, turnedOffFor: null }),
    reset: () => change(UNTOUCHED),
  };
};

export type LinkChoice = ReturnType<typeof createLinkChoice>;

/** The composer keeps the chat's draft equal to what it shows. */
export const writtenText = (
  { drafts }: RootState,
  key: ChatKey,
  editing: Message | null,
  { editText }: Choice,
) => (editing ? editText : (drafts.byChat[key]?.text ?? ''));
