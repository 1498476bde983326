import { config } from '@/lib/config';

// Not in `bridge.ts`: the local server uses that too, and can't load the app's configuration.
export const captchaUrl = (siteKey: string, testMode: boolean) =>
  `${config.smartCaptchaUrl}?sitekey=${encodeURIComponent(siteKey)}&hl=ru${testMode ? '&test=true' : ''}`;
