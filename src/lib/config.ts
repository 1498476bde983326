/*
 * Builds the app's settings once, at import, from the Expo manifest and the local server's
 * address. One origin is chosen first and the default addresses are derived from it; then the
 * manifest's extra values replace defaults of the same name. Settings with rules of their own are
 * added last, so they win over the merged ones.
 */
import Constants from 'expo-constants';

import { localServer } from '@/platform/localServer';

interface Manifest {
  version?: string;
  extra?: Record<string, unknown>;
}

const MEDIA_LAYOUT = {
  maxWidthMobileRatio: 0.82,
  maxWidthDesktop: 480,
  maxHeightMobileRatio: 0.62,
  maxHeightDesktop: 520,
  minWidth: 180,
  minHeight: 120,
  extremeWideRatio: 3,
  extremeTallRatio: 1 / 3,
  fallbackRatio: 16 / 9,
  maxUpscaleFactor: 2,
};

/** A manifest that names one server means it for everything; without any, `localServer` has it all. */
export const buildConfig = (manifest: Manifest, localServer: string) => {
  const extra = manifest.extra ?? {};
  // An empty socketUrl counts as none, which is why this isn't a ?? here.
  const origin = (extra.socketUrl as string) || localServer;

  const settings = withManifest(extra, {
    socketUrl: origin,
    smartCaptchaSiteKey: '',
    /** The page of the captcha service that apps show. */
    smartCaptchaUrl: `${origin}/webview`,
    /** Empty: no link previews. The local server makes them; others may not. */
    apiBaseUrl: extra.socketUrl ? '' : origin,
    webBaseUrl: `${origin}/chat`,
    shortLinkBaseUrl: origin,
    pushRegisterUrl: `${origin}/api/push/register`,
    pushUnregisterUrl: `${origin}/api/push/unregister`,
    pushAppName: 'zlmessenger',
    notificationSoundUrl: `${origin}/sounds/notification.mp3`,
    clientLogUrl: `${origin}/api/clientLog`,
    dorarPhotoUrl: `${origin}/dorar/main/v1`,
    dorarVideoUrl: `${origin}/dorar/video/v1`,

    maxMediaPerMessage: 10,
    maxStagedMedia: 100,
    maxImageBytes: 10 * 1024 * 1024,
    maxVideoBytes: 200 * 1024 * 1024,
    maxAudioBytes: 125 * 1024 * 1024,
    maxAudioDurationMs: 300_000,
    minAudioDurationMs: 700,
    maxVideoNoteDurationMs: 60_000,
    minVideoNoteDurationMs: 700,
    maxCameraVideoDurationMs: 180_000,

    /** Side of the recorded square, in pixels. */
    videoNoteDimension: 400,
    videoNoteBubbleRatio: 0.55,
    videoNoteBubbleMaxSize: 300,
    videoNoteGrowRatio: 0.8,
    videoNoteGrowMaxSize: 720,
    mediaPreviewSize: 240,

    foregroundResyncThresholdMs: 3000,
  });

  // The namespace can't be set by the manifest, and the test mode needs a real true: the text
  // "true" leaves it off.
  return {
    ...settings,
    socketNamespace: '/messenger',
    clientVersion: manifest.version || '1.0.0',
    smartCaptchaTestMode: extra.smartCaptchaTestMode === true,
    mediaLayout: mediaLayout((extra.mediaLayout ?? {}) as Record<string, unknown>),
  };
};

export type Config = Readonly<ReturnType<typeof buildConfig>>;

/**
 * Goes through the defaults, not through extra, so a key without a default is ignored. A falsy
 * value can't replace a default: a limit can't be set to 0, nor a text to an empty one.
 */
const withManifest = <Settings extends object>(
  extra: Record<string, unknown>,
  defaults: Settings,
) =>
  Object.fromEntries(
    Object.entries(defaults).map(([key, value]) => [key, extra[key] || value]),
  ) as Settings;

/**
 * Number.isFinite converts nothing, so "200" is refused like NaN and Infinity, and a missing key
 * keeps its default.
 */
const mediaLayout = (extra: Record<string, unknown>) => ({
  ...(Object.fromEntries(
    Object.entries(MEDIA_LAYOUT).map(([key, value]) => [
      key,
      Number.isFinite(extra[key]) ? extra[key] : value,
    ]),
  ) as typeof MEDIA_LAYOUT),
  debugOverlay: extra.debugOverlay === true,
});

/**
 * Has to stay below withManifest, mediaLayout and MEDIA_LAYOUT: the call runs during import, when
 * constants further down can't be read yet.
 */
export const config: Config = buildConfig(Constants.expoConfig ?? {}, localServer);
