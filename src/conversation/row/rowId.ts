const MSG_ROW_ID_PREFIX = 'zl-msg-';

/** The native id of a message's row. */
export const msgRowId = (messageId: number) => `${MSG_ROW_ID_PREFIX}${messageId}`;

export const msgIdFromRow = (rowId: string) => Number(rowId.slice(MSG_ROW_ID_PREFIX.length));
