/**
 * Sets the look of a dissolve: `buildParticles` takes timing, distance and direction from it.
 * `particlePx` is in points here and must be multiplied by the picture's scale first.
 */
export interface DissolvePreset {
  durationMs: number;
  /** A particle's side in points. */
  particlePx: number;
  /** How far particles travel; 70 is the neutral measure. */
  spreadPct: number;
  /**
   * 'rtl' and 'diag' start at the right and rise, 'fall' starts at the left and sinks.
   */
  direction: 'rtl' | 'diag' | 'explode' | 'fall';
}

export const DISSOLVE_PRESETS = {
  classic: { durationMs: 600, particlePx: 5, spreadPct: 70, direction: 'rtl' },
  snappy: { durationMs: 460, particlePx: 4, spreadPct: 95, direction: 'rtl' },
  gentle: { durationMs: 760, particlePx: 6, spreadPct: 55, direction: 'diag' },
  blast: { durationMs: 640, particlePx: 5, spreadPct: 130, direction: 'explode' },
  ashFall: { durationMs: 820, particlePx: 5, spreadPct: 70, direction: 'fall' },
  zlBurst: { durationMs: 1200, particlePx: 4, spreadPct: 20, direction: 'explode' },
} satisfies Record<string, DissolvePreset>;

export const ACTIVE_DISSOLVE: DissolvePreset = DISSOLVE_PRESETS.zlBurst;
