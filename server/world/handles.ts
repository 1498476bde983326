import type { World } from './world';

export type HandleKind = 'user' | 'bot' | 'channel';

interface HandleOwner {
  kind: HandleKind;
  id: number;
  handle: string;
}

const RESERVED = new Set([
  'admin',
  'administrator',
  'channel',
  'official',
  'settings',
  'support',
  'system',
]);

const SHAPE = /^(?!.*__)[a-z][a-z0-9_]{3,30}[a-z0-9]$/;

export const normalizedHandle = (handle: string) => handle.trim().toLowerCase();

function* handleOwners({ people, channels, bots }: World): Generator<HandleOwner> {
  for (const { id, handle } of people.values()) if (handle) yield { kind: 'user', id, handle };
  for (const { id, handle } of channels.values()) if (handle) yield { kind: 'channel', id, handle };
  for (const { id, handle } of bots.values()) if (handle) yield { kind: 'bot', id, handle };
}

export const ownerOfHandle = (world: World, typed: string) => {
  const handle = normalizedHandle(typed);
  for (const owner of handleOwners(world)) if (owner.handle === handle) return owner;
};

export const handlesFrom = (world: World, typed: string) => {
  const prefix = normalizedHandle(typed);
  return [...handleOwners(world)]
    .filter(({ handle }) => handle.startsWith(prefix))
    .sort((a, b) => a.handle.localeCompare(b.handle));
};

/** Why this one can't have the handle, if so; `id` is 0 for something that is yet to be made. */
export const handleFault = (world: World, typed: string, kind: HandleKind, id: number) => {
  const handle = normalizedHandle(typed);
  if (!SHAPE.test(handle)) return 'INVALID';
  if (handle.endsWith('_bot') !== (kind === 'bot')) return 'BOT_SUFFIX';
  if (RESERVED.has(handle)) return 'RESERVED';
  const owner = ownerOfHandle(world, handle);
  return owner && (owner.kind !== kind || owner.id !== id) ? 'TAKEN' : undefined;
};
