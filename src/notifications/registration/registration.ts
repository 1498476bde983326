/** Whether this device gets the user's pushes: the push service and the realtime server must both know. */
import { config } from '@/lib/config';
import { getDeviceUuid, getPlatform } from '@/lib/device';
import { insist } from '@/lib/keepTrying';
import { request } from '@/lib/request';
import { cacheStorage } from '@/lib/storage';
import { warnBg } from '@/lib/warnBg';
import { withTimeout } from '@/lib/withTimeout';
import { dismissAll } from '@/platform/push/notifications';
import {
  deleteFcmToken,
  getFcmToken,
  hasPushService,
  requestPushPermission,
} from '@/platform/push/pushMessaging';
import { needed } from '@/store/needed';
import { sessionMark } from '@/store/sameSession';
import type { AppThunk } from '@/store/types';

import { pushActions } from './slice';

/** "1" or "0"; without it pushes are on. */
const PREFERENCE_KEY = 'push_enabled';
/** Whose pushes the phone's push token may bring, until it has been deleted. */
const OWNER_KEY = 'push_owner';

const PUSH_SERVICE_TIMEOUT_MS = 15_000;
const BINDING_DELAY_MS = 5000;

const registrationOf = async (deviceToken: string, userId: number) => {
  const now = new Date();
  return {
    appId: await getDeviceUuid(),
    deviceToken,
    userId,
    createAt: now.toISOString(),
    updateAt: now.toISOString(),
    appName: config.pushAppName,
    deviceType: getPlatform(),
    appVersion: config.clientVersion,
    /** Hours east of UTC. */
    timezone: -now.getTimezoneOffset() / 60,
  };
};

const tellPushService = async (url: string, deviceToken: string, userId: number) => {
  try {
    const call = fetch(url, {
      method: 'POST',
      headers: { Accept: 'application/json', 'Content-Type': 'application/json' },
      body: JSON.stringify(await registrationOf(deviceToken, userId)),
    });
    return (await withTimeout(call, PUSH_SERVICE_TIMEOUT_MS)).ok;
  } catch (error) {
    warnBg('pushService', error);
    return false;
  }
};

const pushServerRegister = (deviceToken: string, userId: number) =>
  tellPushService(config.pushRegisterUrl, deviceToken, userId);

const pushServerUnregister = (deviceToken: string, userId: number) =>
  tellPushService(config.pushUnregisterUrl, deviceToken, userId);

/** Whose pushes are being turned off: what is still under way must not turn them on again. */
let leaving: number | null = null;

const addPushReceiver = (userId: number) => request('addPushReceiver', { userId });

export const removePushReceiver = (userId: number) => {
  leaving = userId;
  return request('removePushReceiver', { userId });
};

/** Has the realtime server send the user's pushes to this device. */
const bindReceiver = needed((userId: number) => async (_dispatch, getState) => {
  const { push, auth } = getState();
  const isWanted = push.enabled && auth.userId === userId && leaving !== userId;
  return !isWanted || (await addPushReceiver(userId)).decided;
});

/** Lets the push service take note of the device first. */
const bindSoon =
  (userId: number): AppThunk =>
  (dispatch) =>
    void setTimeout(() => void dispatch(bindReceiver(userId)), BINDING_DELAY_MS);

const pushToken = () =>
  withTimeout(getFcmToken(), PUSH_SERVICE_TIMEOUT_MS).catch((error) => {
    warnBg('pushToken', error);
    return null;
  });

/** As stored; undefined until that was read. */
let owner: number | null | undefined;

const storedOwner = async () => Number(await cacheStorage.get(OWNER_KEY)) || null;

const writeOwner = async (userId: number | null) => {
  if (userId === null) await cacheStorage.remove(OWNER_KEY);
  else await cacheStorage.set(OWNER_KEY, String(userId));
  owner = userId;
};

/** Whether what the phone is sent now is meant for this user. */
export const arePushesFor = (userId: number | null) =>
  userId !== null && (owner === undefined || owner === null || owner === userId);

/** Whose notifications the phone shows; null when that isn't known. */
export const pushOwner = async () =>
  owner === undefined ? storedOwner().catch(() => null) : owner;

/** What changes the phone's push token, or makes it known, goes one after the other. */
let lastTurn: Promise<unknown> = Promise.resolve();

const inTurn = <Result>(step: () => Promise<Result>) => {
  const turn = lastTurn.then(step);
  lastTurn = turn.catch(() => undefined);
  return turn;
};

/** Ends the pushes of whoever had them on this phone, if it wasn't this user. Fails until that has worked. */
export const endPushesBut = (userId: number | null) =>
  inTurn(async () => {
    const earlier = (owner = await storedOwner());
    if (earlier === null || earlier === userId) return;
    await unregisterPushDevice(earlier);
    await withTimeout(deleteFcmToken(), PUSH_SERVICE_TIMEOUT_MS);
    // What came since a logout without a connection is still shown.
    await dismissAll().catch((error) => warnBg('endPushes.dismiss', error));
    await writeOwner(null);
  });

const register = (userId: number, isWanted: () => boolean) =>
  inTurn(async () => {
    const token = isWanted() ? await pushToken() : null;
    if (token === null || !isWanted()) return false;
    // Noted before, since the app may end at any moment.
    await writeOwner(userId);
    return pushServerRegister(token, userId);
  });

/** One try to give the user the pushes that are pending. */
const turnOn =
  (userId: number): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const stillSame = sessionMark(getState);
    const isWanted = () => stillSame() && getState().push.pending && leaving !== userId;
    if (!isWanted()) return;
    try {
      const isGranted = await requestPushPermission();
      if (!isWanted()) return;
      dispatch(pushActions.setPermission(isGranted ? 'granted' : 'denied'));
      if (!isGranted) return;
      // Those of the last user must have ended before, which takes a connection.
      await endPushesBut(userId);
      const isRegistered = await register(userId, isWanted);
      // The next try wouldn't help, and the switch is to show that none come.
      const isHopeless = !isRegistered && !(await hasPushService());
      if (!isWanted()) return;
      if (isHopeless) dispatch(pushActions.setPending(false));
      if (!isRegistered) return;
      await cacheStorage
        .set(PREFERENCE_KEY, '1')
        .catch((error) => warnBg('push.keepPreference', error));
    } catch (error) {
      warnBg('push.turnOn', error);
      return;
    }
    if (!isWanted()) return;
    dispatch(pushActions.setEnabled(true));
    // Not before: while pushes are off, the server isn't asked for them.
    dispatch(bindSoon(userId));
  };

/** For the user's switch, which goes back when this fails. */
export const enablePush =
  (userId: number): AppThunk<Promise<boolean>> =>
  async (dispatch, getState) => {
    leaving = null;
    dispatch(pushActions.setPending(true));
    await dispatch(turnOn(userId));
    dispatch(pushActions.setPending(false));
    return getState().push.enabled;
  };

const turnOnAtLast = needed((userId: number) => async (dispatch, getState) => {
  await dispatch(turnOn(userId));
  return !getState().push.pending;
});

/** Takes this device off the push service's list and tells whether that worked. Never fails. */
const unregisterPushDevice = async (userId: number) => {
  const token = await pushToken();
  return token !== null && pushServerUnregister(token, userId);
};

/** Either of its two calls stops the pushes. When both fail they go on, and so they are still shown as on. */
export const disablePush =
  (userId: number): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    const stillSame = sessionMark(getState);
    leaving = userId;
    const isUnregistered = await inTurn(() => unregisterPushDevice(userId));
    const { ok: isUnbound } = await removePushReceiver(userId);
    if (!isUnregistered && !isUnbound) {
      leaving = null;
      return;
    }
    await cacheStorage.set(PREFERENCE_KEY, '0').catch((error) => warnBg('disablePush', error));
    if (stillSame()) dispatch(pushActions.setEnabled(false));
  };

/** For every connect: the server may have forgotten this device. */
export const relinkPushReceiver = (): AppThunk => (dispatch, getState) => {
  const { userId } = getState().auth;
  if (userId === null) return;
  void dispatch(bindReceiver(userId));
  void dispatch(turnOnAtLast(userId));
};

/** The phone got another push token: until the push service knows it, neither messages nor calls get through. */
export const refreshPushRegistrationForVoip =
  (): AppThunk<Promise<void>> => async (dispatch, getState) => {
    const { userId } = getState().auth;
    if (userId === null) return;
    const stillSame = sessionMark(getState);
    const isWanted = () => {
      const { enabled, pending } = getState().push;
      return stillSame() && (enabled || pending) && leaving !== userId;
    };
    const registerAgain = async () => {
      // The first registration comes before, and may be under way with the old token.
      const isDone = getState().push.enabled && (await register(userId, isWanted));
      if (isDone) dispatch(bindSoon(userId));
      else if (isWanted()) throw new Error('not registered');
    };
    await insist('push.renewToken', registerAgain, isWanted);
  };

/** Once per session. On a new device this is where the user is asked for the permission. Never fails. */
export const restorePushPreference =
  (userId: number): AppThunk<Promise<void>> =>
  async (dispatch, getState) => {
    leaving = null;
    const restore = async () => {
      const isOn = (await cacheStorage.get(PREFERENCE_KEY)) !== '0';
      dispatch(pushActions.setPending(isOn));
      await dispatch(turnOnAtLast(userId));
    };
    await insist('push.restore', restore, sessionMark(getState));
  };
