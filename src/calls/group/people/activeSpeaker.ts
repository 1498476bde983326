/**
 * Who speaks in a group call. The media server's own flags flicker with every breath, so speech has to last
 * a while before it counts, and the active speaker may pause for a moment. All times are in milliseconds.
 */
/** Speech without a break marks a participant as speaking … */
const SPEAKING_AFTER_MS = 500;
/** … and later lets them become the active speaker. */
const ACTIVE_AFTER_MS = 800;
/** How long the active speaker may be silent. */
const RELEASE_MS = 1500;
/** Until then nobody takes over from an active speaker who only pauses. */
const LEAST_TURN_MS = 2000;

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
): ActiveSpeakerState => {
  const state = hear(before, samples, now);
  const active = samples.find(({ id }) => id === state.activeId);
  if (active) {
    if (active.id in state.runStartedAt) return state;
    const silentMs = now - (state.lastHeardAt[active.id] ?? -Infinity);
    const onlyPauses = !active.muted && silentMs < RELEASE_MS;
    if (onlyPauses && now - state.switchedAt < LEAST_TURN_MS) return state;
  }
  const next = pickBest(
    samples
      .map(({ id, level }) => ({ id, level, runMs: runMs(state, id, now) }))
      .filter((candidate) => candidate.runMs >= ACTIVE_AFTER_MS),
  );
  if (next) return { ...state, activeId: next.id, switchedAt: now };
  return active ? state : { ...state, activeId: null };
};

/** Everybody who speaks now, sorted. */
export const audibleIds = (state: ActiveSpeakerState, now: number) =>
  Object.keys(state.runStartedAt)
    .filter((id) => runMs(state, id, now) >= SPEAKING_AFTER_MS)
    .sort();
