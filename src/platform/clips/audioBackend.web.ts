/*
 * Plays sound through an audio element, which by default reports every 250 ms while playing.
 */
import type { ClipBackend, NoteFailure } from './clipBackend';
import { createElementBackend } from './mediaElement';

export const createAudioBackend = (_note: NoteFailure, intervalMs = 250): ClipBackend =>
  createElementBackend(() => new Audio(), intervalMs);
