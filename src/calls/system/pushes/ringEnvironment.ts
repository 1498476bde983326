/** Whether the phone's settings let a ring be seen and heard. */
import { captureCallDiag } from '@/lib/clientLog';
import { warnBg } from '@/lib/warnBg';
import { INCOMING_CHANNEL_PREFIX } from '@/platform/calls/callScreen';
import {
  IMPORTANCE_HIGH,
  IMPORTANCE_NONE,
  listChannels,
  readPermission,
} from '@/platform/push/notifications';
import type { ChannelSettings, NotificationPermission } from '@/platform/push/notifications.types';

/** The app's own importance comes on Android's scale, the channels' on that of the package. */
const PLATFORM_IMPORTANCE_HIGH = 4;
const PLATFORM_IMPORTANCE_NONE = 0;

const isBetween = (value: number | null, from: number, to: number) =>
  value !== null && value >= from && value < to;

const findIncomingChannel = (channels: ChannelSettings[]) =>
  channels.find(({ id }) => id.startsWith(INCOMING_CHANNEL_PREFIX)) ?? null;

const verdictOn = (
  { granted, appImportance }: NotificationPermission,
  channel: ChannelSettings | null,
) => {
  if (!granted) return 'denied';
  if (!channel) return 'no-channel';
  const isQuiet =
    isBetween(channel.importance, IMPORTANCE_NONE, IMPORTANCE_HIGH) ||
    isBetween(appImportance, PLATFORM_IMPORTANCE_NONE, PLATFORM_IMPORTANCE_HIGH);
  if (isQuiet) return 'low-importance';
  return channel.sound === null ? 'no-sound' : 'ok';
};

export const summarizeRingEnvironment = ({
  channels,
  ...permission
}: NotificationPermission & { channels: ChannelSettings[] }) => {
  const channel = findIncomingChannel(channels);
  return {
    channelId: channel?.id ?? null,
    channelImportance: channel?.importance ?? null,
    ...permission,
    verdict: verdictOn(permission, channel),
  };
};

const readRingEnvironment = async () => {
  const [permission, channels] = await Promise.all([readPermission(), listChannels()]);
  return summarizeRingEnvironment({ ...permission, channels });
};

/** Whether the phone shows rings at all. Where it doesn't tell, it is taken to. */
export const showsRings = async () => {
  try {
    const { verdict, channelImportance } = await readRingEnvironment();
    return verdict !== 'denied' && channelImportance !== IMPORTANCE_NONE;
  } catch (error) {
    warnBg('callPush.env', error);
    return true;
  }
};

/** For the log, as users only say that nothing rang. */
export const captureRingEnvironment = async (callId: string) => {
  try {
    const summary = await readRingEnvironment();
    const level = summary.verdict === 'ok' ? 'info' : 'warn';
    captureCallDiag(level, `callPush:env:${summary.verdict}`, { callId, ...summary });
  } catch (error) {
    warnBg('callPush.env', error);
  }
};
