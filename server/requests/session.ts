import { filledText, id, listOf, Malformed, optional, record, text } from '../check';
import { clock } from '../clock';
import { refusal, sessionRequest, type Session } from './request';
import { deleteAccount, endSession } from '../live/accounts';

const setReceiver = (
  { backend: { world }, connection, person }: Session,
  userId: number,
  receiver: number | undefined,
) => {
  if (userId !== person.id) throw new Malformed('userId is somebody else');
  const device = world.pushDevices.get(connection.uuid);
  world.pushDevices.set(connection.uuid, { ...device, receiver });
  return { status: true };
};

const mobileContact = record({
  recordID: text,
  phoneNumbers: listOf(record({ number: filledText }), 1),
  givenName: optional(filledText),
  familyName: optional(filledText),
  company: optional(filledText),
  emailAddresses: optional(listOf(record({ email: filledText }), 1)),
});

const othersOf = ({ backend: { world }, connection, person }: Session) =>
  world.devices.of(person.id).filter(({ uuid }) => uuid !== connection.uuid);

export const sessionRequests = {
  /** In milliseconds, unlike all other times. */
  getSessions: sessionRequest({}, (_, { backend: { world }, connection, person }) =>
    world.devices.of(person.id).map(({ uuid, platform, version, ip, leftAt = clock.now() }) => ({
      uuid,
      platform,
      version,
      current: uuid === connection.uuid,
      lastSeen: leftAt,
      ip,
    })),
  ),

  revokeSession: sessionRequest({ uuid: filledText }, ({ uuid }, session) => {
    const device = othersOf(session).find((other) => other.uuid === uuid);
    if (!device) return refusal('NOT_FOUND');
    endSession(session.backend, device);
    return 'ok';
  }),

  revokeOtherSessions: sessionRequest({}, (_, session) => {
    for (const device of othersOf(session)) endSession(session.backend, device);
    return 'ok';
  }),

  deleteAccount: sessionRequest({}, (_, { backend, person }) => {
    if (person.deleted) return { status: true };
    deleteAccount(backend, person);
    // The device that asked gets its answer first.
    queueMicrotask(() => {
      for (const device of backend.world.devices.of(person.id)) endSession(backend, device);
    });
    return { status: true, deleted: true };
  }),

  saveMobileContacts: sessionRequest(
    { deviceId: filledText, contacts: listOf(mobileContact, 1) },
    ({ deviceId, contacts }, { backend: { world }, connection, person }) => {
      if (deviceId !== connection.uuid) throw new Malformed('deviceId is another device');
      const device = world.devices.find(person.id, deviceId);
      if (device) device.contacts = contacts;
      return { status: true };
    },
  ),

  getOnboardingState: sessionRequest({}, (_, { person }) => ({
    status: true,
    needsOnboarding: person.needsOnboarding,
    freshProfile: !person.name,
  })),

  completeOnboarding: sessionRequest({}, (_, { backend, person }) => {
    person.needsOnboarding = false;
    backend.accountChanged();
    return { status: true };
  }),

  getSupportInfo: sessionRequest({}, (_, { backend: { world } }) => {
    const [bot] = world.bots.values();
    return { status: true, support: { botId: bot?.id } };
  }),

  addPushReceiver: sessionRequest({ userId: id }, ({ userId }, caller) =>
    setReceiver(caller, userId, userId),
  ),

  removePushReceiver: sessionRequest({ userId: id }, ({ userId }, caller) =>
    setReceiver(caller, userId, undefined),
  ),
};
