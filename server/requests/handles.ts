import { matching, oneOf, text } from '../check';
import { refusal, sessionRequest } from './request';
import { tellProfile } from '../live/profile';
import {
  handleFault,
  handlesFrom,
  normalizedHandle,
  ownerOfHandle,
  type HandleKind,
} from '../world/handles';

const MOST_HITS = 20;

const bareHandle = matching(/^(?!@)/, 'a handle without its "@"');

export const handleRequests = {
  getMyUsername: sessionRequest({}, (_, { person }) => ({
    status: true,
    handle: person.handle ?? null,
  })),

  checkHandle: sessionRequest(
    { handle: text, kind: oneOf<HandleKind>('user', 'bot', 'channel') },
    ({ handle, kind }, { backend: { world }, connection, person }) => {
      const reason = handleFault(world, handle, kind, kind === 'user' ? person.id : 0);
      if (!reason) connection.offeredHandle = normalizedHandle(handle);
      return { status: true, available: !reason, reason };
    },
  ),

  searchHandles: sessionRequest({ prefix: bareHandle }, ({ prefix }, { backend: { world } }) => ({
    status: true,
    results: handlesFrom(world, prefix).slice(0, MOST_HITS),
  })),

  resolveHandle: sessionRequest({ handle: bareHandle }, ({ handle }, { backend: { world } }) => {
    const owner = ownerOfHandle(world, handle);
    return owner ? { status: true, kind: owner.kind, id: owner.id } : refusal('NOT_FOUND');
  }),

  setUsername: sessionRequest({ handle: text }, ({ handle }, { backend, person }) => {
    const fault = handleFault(backend.world, handle, 'user', person.id);
    if (fault) return refusal(fault);
    person.handle = normalizedHandle(handle);
    backend.accountChanged();
    tellProfile(backend, person);
    return { status: true, handle: person.handle };
  }),
};
