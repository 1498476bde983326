/**
 * What messages begin with, all under fixed addresses: pictures that the server draws,
 * /media/photo/NAME-WIDTHxHEIGHT.png with a name of `scenes`, in any size; and /media/clip/FILE,
 * whose files, sizes and durations are in `clips.json`.
 */
import type { Attachment } from '@/messages/types';

import clips from '../clips/clips.json';
import { clipAddress, photoAddress, portraitsOf } from '../media';

export const photo = (name: string, width = 1200, height = 900): Attachment => ({
  type: 'image',
  url: photoAddress({ name, width, height }),
  width,
  height,
});

/** Each clip was filmed over the picture of its name, which is its poster. */
export const video = (name: 'snow' | 'tent' | 'fireworks'): Attachment => {
  const { file, durationMs, width, height } = clips[name];
  const imageUrl = photoAddress({ name, width, height });
  return { type: 'video', url: clipAddress(file), imageUrl, width, height, durationMs };
};

export const videoNote = (name: 'lesha' | 'cat-on-sill'): Attachment => {
  const { file, durationMs, width: dimension, height } = clips[name];
  const posterUrl =
    name === 'lesha'
      ? portraitsOf('person', 6).avatarLarge
      : photoAddress({ name, width: dimension, height });
  return { type: 'videoNote', url: clipAddress(file), durationMs, dimension, posterUrl };
};

export const voice = (name: 'low-voice' | 'high-voice'): Attachment => {
  const { file, durationMs, waveform } = clips[name];
  return { type: 'audio', url: clipAddress(file), durationMs, waveform };
};

/** What stays of a call, in the words of whoever began it. */
export const call = (
  media: 'audio' | 'video',
  outcome: 'completed' | 'missed' | 'cancelled' | 'declined' | 'busy',
  seconds?: number,
): Attachment => ({ type: 'call', media, outcome, durationMs: seconds && seconds * 1000 });
