import { id, Malformed } from '../check';
import { sessionRequest, type Session } from './request';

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

export const sessionRequests = {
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
