import type { ClipBackend } from './clipBackend';
import { createElementBackend } from './mediaElement';

export const createAudioBackend = (): ClipBackend => createElementBackend(() => new Audio(), 250);
