/** The native id of a message's row. */
export const msgRowId = (messageId: number) => `zl-msg-${messageId}`;
