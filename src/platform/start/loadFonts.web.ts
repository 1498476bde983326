import '@/platform/phoneFont';

import { Asset } from 'expo-asset';

import type { Fonts } from './loadFonts';

/** The package's own way waits for timers; this one is done before the first screen is drawn. */
export const loadFonts = async (fonts: Fonts) => {
  const faces = Object.entries(fonts).map(
    ([name, file]) =>
      new FontFace(name, `url(${Asset.fromModule(file).uri})`, { display: 'block' }),
  );
  // The compiler's list of what browsers can do lacks it.
  const known = document.fonts as unknown as Set<FontFace>;
  faces.forEach((face) => known.add(face));
  // Those of texts, too: until they come, a browser looks for others and lays every text out in vain.
  await Promise.all([...known].map((face) => face.load()));
};
