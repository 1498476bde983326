import { memo } from 'react';

import type { MediaItem } from '@/media/mediaItem';
import { mediaCellThumb } from '@/messages/attachments';

import { GridCell, GridRow, PlayBadge } from './GridCell';
import { cellSize } from './rows';

interface PicturesRowProps {
  cells: readonly MediaItem[];
  /** The place of the first one among all. */
  first: number;
  width: number;
  open: (index: number) => void;
}

const isSame = (before: PicturesRowProps, after: PicturesRowProps) =>
  before.first === after.first &&
  before.width === after.width &&
  before.open === after.open &&
  before.cells.length === after.cells.length &&
  before.cells.every((cell, at) => cell === after.cells[at]);

/** Rows are cut anew with each page that comes; those with the same pictures aren't drawn again. */
export const PicturesRow = memo(function PicturesRow(props: PicturesRowProps) {
  const { cells, first, width, open } = props;
  return (
    <GridRow width={width}>
      {cells.map((cell, at) => (
        <GridCell
          key={at}
          thumb={mediaCellThumb(cell)}
          size={cellSize(width)}
          label={cell.type === 'video' ? 'Открыть видео' : 'Открыть фото'}
          onPress={() => open(first + at)}
        >
          {cell.type === 'video' && <PlayBadge corner="bottomLeft" />}
        </GridCell>
      ))}
    </GridRow>
  );
}, isSame);
