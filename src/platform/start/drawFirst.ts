/** The phone wants to know what to draw before the script has ended. */
export const drawFirst = (draw: () => void, _fonts: Promise<void>) => draw();
