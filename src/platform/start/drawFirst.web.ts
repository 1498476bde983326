const PATIENCE_MS = 100;

/** Fonts that a browser has kept are ready a moment after the script. Without the wait everything is drawn twice. */
export const drawFirst = (draw: () => void, fonts: Promise<void>) => {
  const patience = new Promise<void>((resolve) => setTimeout(resolve, PATIENCE_MS));
  void Promise.race([fonts, patience]).then(draw);
};

/** A page is only there for its screen. */
export const beforeScreen = (run: () => void) => run();
