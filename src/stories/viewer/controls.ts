/**
 * When a story runs, when it waits, and when the next one comes. Plain, without any view: gestures, fields and
 * media tell it what happens.
 */
import { createListeners } from '@/lib/listeners';
import { createPressGate } from '@/ui/longPress';

import { tapTarget, type Neighbours } from './gestures';
import type { StoryStage } from './stage';

/** Then the story runs whether its photo or video has come or not. */
const STORY_VIDEO_WAIT_MS = 8000;
/** Within that, the next story has taken the place of the one that was left. */
const STEP_MS = 100;

interface PlayedStory {
  id: number;
  durationMs: number;
  hasMedia: boolean;
}

interface StorySteps {
  onNext: () => void;
  onPrev: () => void;
}

const now = () => performance.now();

export const createStoryControls = ({ onNext, onPrev }: StorySteps) => {
  const { subscribe, tell } = createListeners();
  const tapGate = createPressGate();
  /** Whatever has the user's attention, or holds the story. */
  const pauses = new Set<string>();
  let story: PlayedStory | null = null;
  /** Whose media are there, neighbours included. */
  const ready = new Set<number>();
  /** Those among them that can't be had. */
  const missing = new Set<number>();
  let hasWaited = false;
  let run = { id: null as number | null, isPaused: true };
  let playedMs = 0;
  let runningSince: number | null = null;
  let ending: ReturnType<typeof setTimeout> | undefined;
  let waiting: ReturnType<typeof setTimeout> | undefined;

  const isAwaited = () => !!story?.hasMedia && !ready.has(story.id) && !hasWaited;
  const elapsedMs = () => playedMs + (runningSince === null ? 0 : now() - runningSince);
  const leftMs = () => Math.max(0, (story?.durationMs ?? 0) - elapsedMs());

  const end = () => {
    // A timer may be early by a moment, which must not be left to run.
    playedMs = story!.durationMs;
    onNext();
  };

  const update = () => {
    clearTimeout(ending);
    playedMs = elapsedMs();
    const isPaused = !story || pauses.size > 0 || isAwaited();
    runningSince = isPaused ? null : now();
    if (!isPaused && leftMs() > 0) ending = setTimeout(end, leftMs());
    run = { id: story?.id ?? null, isPaused };
    tell();
  };

  const awaitMedia = () => {
    clearTimeout(waiting);
    if (!isAwaited()) return;
    waiting = setTimeout(() => {
      hasWaited = true;
      update();
    }, STORY_VIDEO_WAIT_MS);
  };

  /** A story that ends while the next one is being drawn would take that one with it. */
  const step = (to: 'next' | 'prev') => {
    clearTimeout(ending);
    ending = setTimeout(update, STEP_MS);
    if (to === 'next') onNext();
    else onPrev();
  };

  const setPause = (reason: string, isOn: boolean) => {
    if (isOn === pauses.has(reason)) return;
    if (isOn) pauses.add(reason);
    else pauses.delete(reason);
    update();
  };

  return {
    subscribe,
    /** A new object whenever the story stops, goes on or is another one. */
    getRun: () => run,
    /** The story whose photo or video the user can see. */
    seenId: () => (story && ready.has(story.id) && !missing.has(story.id) ? story.id : null),
    leftMs,
    /** How much of the story has been shown, from 0 to 1. */
    share: () => (story ? Math.min(1, elapsedMs() / story.durationMs) : 0),
    setPause,
    step,

    /** null ends everything. */
    show(next: PlayedStory | null) {
      if (next?.id !== story?.id) {
        playedMs = 0;
        runningSince = null;
        hasWaited = false;
        pauses.delete('tap');
      }
      story = next;
      awaitMedia();
      update();
    },

    setReady(id: number, isReady: boolean, isMissing = false) {
      if (isReady === ready.has(id) && isMissing === missing.has(id)) return;
      if (isMissing) missing.add(id);
      else missing.delete(id);
      if (isReady) ready.add(id);
      else ready.delete(id);
      if (id !== story?.id) return;
      awaitMedia();
      update();
    },

    tap(x: number, stage: StoryStage, neighbours: Neighbours) {
      if (!tapGate.shouldFirePress(now())) return;
      const target = tapTarget(x, stage, neighbours);
      if (target === 'pause') setPause('tap', !pauses.has('tap'));
      else if (target) step(target);
    },

    hold(isHeld: boolean) {
      if (!isHeld && pauses.has('hold')) tapGate.markLongPress(now());
      setPause('hold', isHeld);
    },

    drag: (isDragged: boolean) => setPause('drag', isDragged),
    isDragged: () => pauses.has('drag'),
  };
};

export type StoryControls = ReturnType<typeof createStoryControls>;
