import { EmptyNote, type EmptyNoteProps } from './EmptyNote';
import { LateSpinner } from '../controls/LateSpinner';

/** Stands where something will be shown as soon as it has come. */
export const LoadingNote = (place: Pick<EmptyNoteProps, 'isAlone'>) => (
  <EmptyNote {...place}>
    <LateSpinner />
  </EmptyNote>
);
