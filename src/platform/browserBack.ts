/** Only a browser changes the address before anybody can object. */
export const undoBrowserBack = () => {};
