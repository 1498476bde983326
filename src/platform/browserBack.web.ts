/** The browser's own back button has changed the address already, though the screen stays. */
export const undoBrowserBack = () => window.history.forward();
