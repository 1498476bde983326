import { qualityLabel, type CallConnQuality } from '../room/health/quality';

/** How much of a participant a tile of this width can show. */
export type TileSize = 'strip' | 'grid' | 'main';

const LEAST_GRID_WIDTH = 160;
const MOST_GRID_WIDTH = 320;

export const resolveTileSize = (width: number): TileSize => {
  if (!Number.isFinite(width) || width < LEAST_GRID_WIDTH) return 'strip';
  return width > MOST_GRID_WIDTH ? 'main' : 'grid';
};

export type TileState =
  'live' | 'connecting' | 'reconnecting' | 'unavailable' | 'left' | 'no-permission' | 'error';

export const TILE_CAPTION: Record<TileState, string | null> = {
  live: null,
  connecting: 'Подключение…',
  reconnecting: 'Переподключение…',
  unavailable: 'Видео недоступно',
  left: 'Участник вышел',
  'no-permission': 'Нет доступа к видео',
  error: 'Ошибка воспроизведения',
};

const AVATAR_SHARE = 0.34;
const LEAST_AVATAR = 28;

/** In points, of the avatar that stands in for a picture. */
export const tileAvatarSize = (tileHeight: number, size: TileSize) =>
  Math.max(
    LEAST_AVATAR,
    Math.min(Math.round(tileHeight * AVATAR_SHARE), size === 'strip' ? 36 : 96),
  );

/** What there is to know about a participant besides the picture. */
export interface ParticipantMarks {
  name: string;
  micEnabled: boolean;
  /** Absent in an audio call. */
  cameraOn?: boolean;
  speaking?: boolean;
  /** By this user, for themself. */
  pinned?: boolean;
  /** By a moderator, for everybody. */
  spotlighted?: boolean;
  quality?: CallConnQuality;
  state?: TileState;
}

/** The marks in words, for a screen reader. */
export const tileLabel = (marks: ParticipantMarks) => {
  const { state = 'live', quality = 'unknown' } = marks;
  return [
    marks.name,
    TILE_CAPTION[state],
    !marks.micEnabled && 'микрофон выключен',
    marks.cameraOn === false && 'камера выключена',
    marks.speaking && 'говорит',
    marks.pinned && 'закреплён',
    marks.spotlighted && 'показывают всем',
    qualityLabel(quality)?.toLowerCase(),
  ]
    .filter(Boolean)
    .join(', ');
};
