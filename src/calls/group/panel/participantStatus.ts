/*
 * Joins what is known of a participant into one line, leaving out the parts that don't apply.
 */
import { qualityLevel } from '../../room/health/quality';
import type { ParticipantCard } from '../types';

type Status = Pick<
  ParticipantCard,
  'isLocal' | 'speaking' | 'micEnabled' | 'cameraOn' | 'quality' | 'pinned'
>;

/**
 * False makes a level silent, as the filter below drops it.
 */
const CONNECTION = { ok: false, none: false, warn: 'связь слабая', bad: 'связь плохая' } as const;

/** One line about a participant: "Вы, микрофон включён, камера выключена". */
export const participantStatus = (status: Status) => {
  const { isLocal, speaking, micEnabled, cameraOn, quality, pinned } = status;
  const line = [
    isLocal && 'вы',
    speaking && 'говорит',
    micEnabled ? 'микрофон включён' : 'микрофон выключен',
    cameraOn !== undefined && (cameraOn ? 'камера включена' : 'камера выключена'),
    CONNECTION[qualityLevel(quality)],
    pinned && 'закреплён',
  ]
    .filter(Boolean)
    .join(', ');
  // The microphone part is there in either case, so the line is never empty and line[0] exists.
  return line[0].toUpperCase() + line.slice(1);
};
