/** Files live behind blob addresses here, and go when nobody holds their address any more. */
export const discardFile = (uri: string) => URL.revokeObjectURL(uri);
