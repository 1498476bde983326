import { pause } from '@/lib/pause';

/** The list as its jumps see it, measured from the newest end. */
export interface ScrolledView {
  readonly offset: number;
  readonly height: number;
  readonly contentHeight: number;
  scrollTo(offset: number, animated: boolean): void;
}

/** Where to; null when there is no such place any more. */
type Goal = () => number | null;

/** A goal further away than this many screens is approached at once, and animated only from nearby. */
const NEAR_SCREENS = 3;
const MAX_FRAMES = 90;
const CALM_FRAMES = 8;
const CALM_FRAMES_BEFORE_GLIDE = 3;
const GLIDE_MS = 450;
const GLIDE_CHECKS = 3;

const nextFrame = () => new Promise(requestAnimationFrame);

/** Finds places among rows that were never drawn, whose heights are only guessed. */
export class Jumps {
  private latest = 0;

  constructor(private readonly view: ScrolledView) {}

  stop() {
    this.latest++;
  }

  /** `isMeasured` tells whether the rows there have been drawn, so that the goal is more than a guess. */
  async go(wanted: Goal, isMeasured: () => boolean, animated: boolean) {
    const jump = ++this.latest;
    const goal = (lead = 0) => {
      const offset = jump === this.latest ? wanted() : null;
      return offset === null ? null : this.withinReach(this.withinReach(offset) + lead);
    };
    const start = goal();
    if (start === null) return;
    if (!animated) return this.settle(goal, CALM_FRAMES, isMeasured);
    const { offset, height } = this.view;
    const way = start - offset;
    if (!isMeasured() || Math.abs(way) > NEAR_SCREENS * height) {
      await this.settle(() => goal(-Math.sign(way) * height), CALM_FRAMES_BEFORE_GLIDE);
    }
    await this.glide(goal);
  }

  private withinReach(offset: number) {
    const { contentHeight, height } = this.view;
    return Math.max(0, Math.min(offset, contentHeight - height));
  }

  /** Once the rows there are drawn and measured, the goal turns out to be elsewhere: follow it until it rests. */
  private async settle(goal: Goal, calmFrames: number, isMeasured = () => true) {
    let last = NaN;
    let calm = 0;
    for (let frame = 0; frame < MAX_FRAMES && calm < calmFrames; frame++) {
      const offset = goal();
      if (offset === null) return;
      // The list may move meanwhile to hold its rows in place, and the goal hears of that a frame or two later.
      const mayBeAway = calm + 1 < calmFrames;
      const isCalm = offset === last && (mayBeAway || Math.abs(this.view.offset - offset) <= 0.5);
      // A busy phone takes many frames to draw them.
      calm = isCalm && isMeasured() ? calm + 1 : 0;
      if (!isCalm) this.view.scrollTo(offset, false);
      last = offset;
      await nextFrame();
    }
  }

  /** A phone breaks the animation off when it corrects the list's place for a row measured meanwhile. */
  private async glide(goal: Goal) {
    let offset = goal();
    if (offset !== null) this.view.scrollTo(offset, true);
    for (let check = 0; check < GLIDE_CHECKS && offset !== null; check++) {
      await pause(GLIDE_MS);
      offset = goal();
      if (offset === null || Math.abs(this.view.offset - offset) <= 1) return;
      this.view.scrollTo(offset, false);
    }
  }
}
