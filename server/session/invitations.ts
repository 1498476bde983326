import { randomInt } from 'node:crypto';

import type { Invitation, Person } from '../world/records';
import { now, type World } from '../world/world';

const ALPHABET = '23456789ABCDEFGHJKMNPQRSTUVWXYZ';
const KEY_LENGTH = 8;
const KEYS_PER_PERSON = 5;

const KEY = new RegExp(`^[${ALPHABET}]{${KEY_LENGTH}}$`);

export const isInvitationKey = (code: string) => KEY.test(code);

/** People type a key in any case, with or without its hyphen. */
export const normalizedKey = (typed: string) => typed.replaceAll('-', '').toUpperCase();

export const invitationFault = ({ invitations }: World, typed = '') => {
  if (!normalizedKey(typed)) return 'INVITE_REQUIRED';
  const invitation = invitations.get(normalizedKey(typed));
  if (!invitation) return 'INVITE_INVALID';
  return invitation.usedBy ? 'INVITE_USED' : undefined;
};

export const areInvitationsNeeded = ({ invitationMode }: World) =>
  invitationMode === 'entry' || invitationMode === 'registration';

export const needsInvitation = (world: World, person: Person) =>
  areInvitationsNeeded(world) && !person.admitted;

export const redeemInvitation = (world: World, person: Person, typed = '') => {
  const invitation = world.invitations.get(normalizedKey(typed));
  if (!invitation) return;
  invitation.usedBy = person.id;
  invitation.usedAt = now();
  person.invitedBy = invitation.owner;
  person.admitted = true;
};

export const invitationsOf = (world: World, owner: number): Invitation[] => {
  const own = [...world.invitations.values()].filter((invitation) => invitation.owner === owner);
  return own.length ? own : makeInvitations(world, owner, KEYS_PER_PERSON);
};

export const makeInvitations = (world: World, owner: number, count: number): Invitation[] =>
  Array.from({ length: count }, () => {
    const letters = Array.from({ length: KEY_LENGTH }, () => ALPHABET[randomInt(ALPHABET.length)]);
    const invitation = { code: letters.join(''), owner };
    world.invitations.set(invitation.code, invitation);
    return invitation;
  });
