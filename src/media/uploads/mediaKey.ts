/** Where new media for an edited message are staged; a chat's own are under its chat key. */
export const editMediaDraftKey = (messageId: number) => `edit:${messageId}`;
