import { config } from '@/lib/config';

export const captchaUrl = (siteKey: string, testMode: boolean) =>
  `${config.smartCaptchaUrl}?sitekey=${encodeURIComponent(siteKey)}&hl=ru${testMode ? '&test=true' : ''}`;
