import { areInvitationsNeeded } from './invitations';
import type { Person } from '../world/records';
import { now, type World } from '../world/world';

/** Leaves room for the people whom the server starts with. */
const BEFORE_ACCOUNTS = 10_000;

export const newPerson = (facts: Pick<Person, 'id' | 'name'> & Partial<Person>): Person => ({
  lastname: '',
  isAdmin: false,
  admitted: true,
  phoneConfirmed: true,
  needsOnboarding: false,
  deleted: false,
  answers: false,
  staysOnline: false,
  online: false,
  lastSeen: now(),
  photos: facts.avatarLarge ? [facts.avatarLarge] : [],
  about: {},
  joined: now(),
  drafts: new Map(),
  muted: new Set(),
  pinned: new Set(),
  ...facts,
});

export const openAccount = (
  world: World,
  { phone, name, surname = '' }: { phone: string; name: string; surname?: string },
) => {
  const person = newPerson({
    // Never that of a deleted account: somebody may still hold its token.
    id: world.newId(),
    phone,
    name,
    lastname: surname,
    admitted: !areInvitationsNeeded(world),
    needsOnboarding: true,
  });
  world.people.set(person.id, person);
  return person;
};

export const isOpenedHere = ({ id }: Person) => id > BEFORE_ACCOUNTS;
