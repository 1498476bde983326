import { Redirect } from 'expo-router';

import * as module from '@/ui/gallery/Gallery';

export default function UiGallery() {
  // Empty in a build for release.
  const { Gallery } = module as Partial<typeof module>;
  return Gallery ? <Gallery /> : <Redirect href="/" />;
}
