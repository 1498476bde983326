import { isEqual } from './isEqual';
import { isRecord } from './readers';
import { type Repeatable, Unheard } from './requestsUnderWay';

type Payload = Readonly<Record<string, unknown>>;

/** By then a line that was cut has mostly come back. */
const PATIENCE_MS = 30_000;

/** The latest change to each thing. */
const latest = new Map<string, Payload>();

/** What undoes a change may have a type of its own. */
const UNDOES: Readonly<Record<string, string>> = {
  deleteRoomAvatar: 'changeRoomAvatar',
  deleteUserFromRoom: 'addUserToRoom',
  removeBotFromChannel: 'addBotToChannel',
  removeBotFromGroup: 'addBotToGroup',
  removePushReceiver: 'addPushReceiver',
  revokeRoomInvite: 'createRoomInvite',
  unBlockUser: 'blockUser',
  unsubscribeChannel: 'subscribeChannel',
};

/** Of what the change is about: the ids, and the name of a chat's setting. */
const subjectOf = ({ type, ...fields }: Payload) => {
  const { data, settings } = fields;
  const inner = isRecord(data) && { ...data, ...(data.sticky as object) };
  const ids = Object.entries({ ...fields, ...inner })
    .filter(([name]) => /^(id|uuid|url|code|add|remove)$|(Id|Type)$/.test(name))
    .map(([, id]) => id);
  return JSON.stringify([UNDOES[String(type)] ?? type, ids, Object.keys(settings ?? {})]);
};

/** What nobody answered to the end may have been carried out all the same. */
const unheard = new Set<string>();

export const forgetChanges = () => {
  latest.clear();
  unheard.clear();
};

/**
 * Sends a change that bears repeating again when its answer gets lost, unless the user has changed the same thing
 * meanwhile. `isRepeated`: an earlier one may have been carried out.
 */
export const untilAnswered = async (
  payload: Payload,
  send: (timeoutMs?: number, isRepeatable?: Repeatable) => Promise<unknown>,
  isStillWanted = () => true,
): Promise<{ reply: unknown; isRepeated: boolean }> => {
  const subject = subjectOf(payload);
  const isLatest = () => isEqual(latest.get(subject), payload) && isStillWanted();
  latest.set(subject, payload);
  const reply = await send().catch((error) => {
    if (!(error instanceof Unheard)) throw error;
    unheard.add(subject);
    if (!isLatest()) throw error;
    // Even if the second never goes out, the first may have been carried out.
    return send(PATIENCE_MS, isLatest).catch(() => Promise.reject(error));
  });
  return { reply, isRepeated: unheard.delete(subject) };
};
