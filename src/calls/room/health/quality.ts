/** How good somebody's connection to the media server is, in words of ours. */
export type CallConnQuality = 'excellent' | 'good' | 'poor' | 'lost' | 'unknown';
export type QualityLevel = 'ok' | 'warn' | 'bad' | 'none';

const KNOWN: readonly string[] = ['excellent', 'good', 'poor', 'lost'] satisfies CallConnQuality[];

/** The media server's client uses the same words for its scale. */
export const toCallConnQuality = (quality: string | null | undefined) =>
  (quality && KNOWN.includes(quality) ? quality : 'unknown') as CallConnQuality;

const LEVELS: Record<CallConnQuality, QualityLevel> = {
  excellent: 'ok',
  good: 'ok',
  poor: 'warn',
  lost: 'bad',
  unknown: 'none',
};

export const qualityLevel = (quality: CallConnQuality) => LEVELS[quality];

export const qualityLabel = (quality: CallConnQuality) => {
  if (quality === 'poor') return 'Слабое соединение';
  return quality === 'lost' ? 'Соединение потеряно' : null;
};

export const qualityIsDegraded = (quality: CallConnQuality) =>
  quality === 'poor' || quality === 'lost';
