/** Only a browser can show its screen to a call so far. */
export const canPublishScreen = ({ os }: { os: string }) => os === 'web';
