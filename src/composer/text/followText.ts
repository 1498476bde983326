import type { Editor } from './editor';

const PAUSE_MS = 300;

/**
 * Tells of the text when the typing pauses: the chat list, the link card and the like needn't keep up with
 * each letter.
 */
export const followText = (editor: Editor, tell: (text: string) => void) => {
  let seen = editor.get().text;
  let told = seen;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const tellNow = () => {
    clearTimeout(timer);
    if (seen === told) return;
    told = seen;
    tell(told);
  };
  const unsubscribe = editor.subscribe(() => {
    const { text } = editor.get();
    if (text === seen) return;
    seen = text;
    clearTimeout(timer);
    timer = setTimeout(tellNow, PAUSE_MS);
  });

  return {
    tellNow,
    /** Something was typed that nobody has been told of yet. */
    isBehind: () => seen !== told,
    /** Nobody needs to be told of the present text. */
    catchUp() {
      seen = told = editor.get().text;
    },
    stop() {
      clearTimeout(timer);
      unsubscribe();
    },
  };
};
