/** The phone whose gallery the browser shows. Tests change it in `window.madeUpPhone`. */
export interface MadeUpPhone {
  /** How many photos and videos of its own it has. */
  items: number;
  access: 'granted' | 'limited' | 'askable' | 'refused';
  /** Runs before each read, which waits for it, and fails when it does. */
  beforeRead?: (what: 'assets' | 'albums' | 'file', which?: string | null) => unknown;
}

const place = globalThis as { madeUpPhone?: Partial<MadeUpPhone> };

export const phone = () =>
  (place.madeUpPhone = { items: 100, access: 'granted', ...place.madeUpPhone }) as MadeUpPhone;
