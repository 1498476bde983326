/*
 * Goes through the combinations of consent, permission and dismissal that decide whether the
 * banner is shown.
 */
import { shouldShowContactsBanner } from './prompt';

test.each([
  // consent, permission, dismissed, shown
  [false, 'granted', false, true],
  [false, 'undetermined', false, true],
  [false, 'undetermined', true, false],
  [false, 'denied', false, false],
  [true, 'granted', false, false],
  [true, 'undetermined', false, true],
  [true, 'undetermined', true, false],
  [true, 'denied', false, false],
] as const)(
  'with consent %s, permission %s and a closed banner %s it shows: %s',
  (hasConsent, permission, dismissed, shown) => {
    const facts = { supported: true, permission, dismissed };
    expect(shouldShowContactsBanner(hasConsent, facts)).toBe(shown);
    // Each row runs a second time on a device without support, where no combination may bring the
    // banner up.
    expect(shouldShowContactsBanner(hasConsent, { ...facts, supported: false })).toBe(false);
  },
);
