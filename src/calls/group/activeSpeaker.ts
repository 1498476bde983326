/**
 * Who speaks in a group call. The media server's own flags flicker with every breath, so speech has to last
 * a while before it counts, and the active speaker may pause for a moment. All times are in milliseconds.
 */
export const ACTIVE_SPEAKER_CONFIG = {
  /** Speech without a break that marks a participant as speaking … */
  minRunMs: 500,
  /** … and that lets one become the active speaker. */
  activationMs: 800,
  /** How long the active speaker may be silent. */
  releaseMs: 1500,
  /** Until then nobody takes over from an active speaker who only pauses. */
  minSwitchIntervalMs: 2000,
};

/** What the media server says of a participant at one moment. */
export interface SpeakerSample {
  id: string;
  speaking: boolean;
  level: number;
  muted: boolean;
}

type Times = Readonly<Partial<Record<string, number>>>;

export interface ActiveSpeakerState {
  activeId: string | null;
  switchedAt: number;
  /** Since when they have been speaking; nobody else is in it. */
  runStartedAt: Times;
  lastHeardAt: Times;
}

export const INITIAL_ACTIVE_SPEAKER: ActiveSpeakerState = {
  activeId: null,
  switchedAt: 0,
  runStartedAt: {},
  lastHeardAt: {},
};

interface Candidate {
  id: string;
  runMs: number;
  level: number;
}

/** Who has spoken longest, then loudest, then stands first. */
export const pickBest = (candidates: readonly Candidate[]) =>
  candidates.reduce<Candidate | undefined>((best, next) => {
    if (!best || next.runMs > best.runMs) return next;
    return next.runMs === best.runMs && next.level > best.level ? next : best;
  }, undefined);

const runMs = ({ runStartedAt }: ActiveSpeakerState, id: string, now: number) =>
  now - (runStartedAt[id] ?? Infinity);

/** Whoever has left is forgotten. */
const hear = (before: ActiveSpeakerState, samples: readonly SpeakerSample[], now: number) => {
  const runStartedAt: Record<string, number> = {};
  const lastHeardAt: Record<string, number | undefined> = {};
  for (const { id, speaking, muted } of samples) {
    const isHeard = speaking && !muted;
    if (isHeard) runStartedAt[id] = before.runStartedAt[id] ?? now;
    lastHeardAt[id] = isHeard ? now : before.lastHeardAt[id];
  }
  return { ...before, runStartedAt, lastHeardAt };
};

export const reduceActiveSpeaker = (
  before: ActiveSpeakerState,
  samples: readonly SpeakerSample[],
  now: number,
  config = ACTIVE_SPEAKER_CONFIG,
): ActiveSpeakerState => {
  const state = hear(before, samples, now);
  const active = samples.find(({ id }) => id === state.activeId);
  if (active) {
    if (active.id in state.runStartedAt) return state;
    const silentMs = now - (state.lastHeardAt[active.id] ?? -Infinity);
    const onlyPauses = !active.muted && silentMs < config.releaseMs;
    if (onlyPauses && now - state.switchedAt < config.minSwitchIntervalMs) return state;
  }
  const neededMs = Math.max(config.minRunMs, config.activationMs);
  const next = pickBest(
    samples
      .map(({ id, level }) => ({ id, level, runMs: runMs(state, id, now) }))
      .filter((candidate) => candidate.runMs >= neededMs),
  );
  if (next) return { ...state, activeId: next.id, switchedAt: now };
  return active ? state : { ...state, activeId: null };
};

export const isAudible = (
  state: ActiveSpeakerState,
  id: string,
  now: number,
  config = ACTIVE_SPEAKER_CONFIG,
) => runMs(state, id, now) >= config.minRunMs;

export const audibleIds = (
  state: ActiveSpeakerState,
  now: number,
  config = ACTIVE_SPEAKER_CONFIG,
) =>
  Object.keys(state.runStartedAt)
    .filter((id) => isAudible(state, id, now, config))
    .sort();
