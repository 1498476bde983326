import type { MessageRowProps } from './MessageRow';

/** Functions and the maps of views stay the same for the screen's life. */
const COMPARED = [
  'msg',
  'chatKey',
  'showDate',
  'showUnread',
  'lastOfRun',
  'isLastRow',
  'mine',
  'selfChat',
  'incomingGroup',
  'senderName',
  'avatarUri',
  'columnWidth',
  'selecting',
  'selected',
  'selectable',
  'active',
  'canReact',
  'canJumpToQuoted',
] as const satisfies (keyof MessageRowProps)[];

/** Whether a row may stay as it is drawn. */
export const sameRow = (previous: MessageRowProps, next: MessageRowProps) =>
  COMPARED.every((name) => previous[name] === next[name]) &&
  previous.quoted?.name === next.quoted?.name &&
  previous.quoted?.preview === next.quoted?.preview;
